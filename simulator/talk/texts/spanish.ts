/** Un grupo de amigas y amigos que cocinan juntos. */
export default `
día = el viernes | el domingo | mañana | el jueves por la noche
plato = tortilla | croquetas | gazpacho | arroz con verduras | empanadas
casa = mi casa | la terraza de Inés | el huerto | casa de los abuelos

A: ¿Quién se apunta a cenar {día}?
B: ¡Yo! Llevo {plato}
C: Yo también, pero llego tarde, como siempre
A: Entonces te decimos una hora antes 😄 {😁4}

A: ¿La tortilla va con cebolla o sin cebolla?
B: Con
C: Sin
D: No empecemos otra vez, por favor {😁7}

A: [photo:food] Así quedó
B: ¡Qué pinta!
C: ¿Queda algo?
A^3: Queda el plato

A: ¿Alguien sabe cómo se llama la canción que sonaba en {casa}?
B: ¿La lenta o la de las palmas?
A: La de las palmas
B: [audio:palmas] Esta
A: ¡Esa! Gracias, llevaba tres días tarareándola {❤️2}

A: [photo:beach] Buenos días desde aquí
B: Te odio con cariño
C: Llueve en la oficina. Dentro de la oficina {😁5}

A: Mi abuela dice que a las lentejas les falta laurel
B: Tu abuela siempre tiene razón
A: Eso también lo dice ella

A: ¡¡Aprobé!!
B: ¡Enhorabuena! 🎉
C: ¡Lo sabía!
D: Entonces {día} se celebra en {casa} {🎉6 ❤️4}

A: ¿Traigo hielo?
B: Sí
A: ¿Cuánto?
B: Más del que crees
`;
