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

A: He comprado demasiados tomates
B: ¿Cuántos son demasiados?
A: No puedo cerrar la puerta de la cocina
C: Voy para allá con botes vacíos {😁5}

A: ¿Alguien tiene un traje de repuesto? La boda es el sábado y el mío ha encogido
B: El traje no encoge
A: Déjame creerlo

A: [photo:city] Vista desde la azotea
B: Qué luz
C: ¿Eso de la izquierda es nuestra calle?
A^3: Sí, y ese punto rojo es tu bicicleta mal aparcada

A: Propuesta: {día}, {casa}, cada uno trae un plato que empiece por la primera letra de su nombre
B: Me llamo Xavi
A: Ese es tu problema {😁8}

A: ¿Cómo se dice cuando tienes sueño pero no quieres que acabe el día?
B: Domingo

A: El perro se ha comido la lista de la compra
B: ¿Qué ponía?
A: Comida para el perro {😁6}

A: Llego en cinco minutos
B: ¿Cinco de verdad o cinco de los tuyos?
A: Quince

A: ¿Quién puede regar las plantas en agosto?
B: Yo, si me dejas el ventilador
A: Trato hecho

A: Mi vecina toca el piano a las siete de la mañana
B: ¿Bien?
A: Por desgracia, sí. No puedo quejarme
`;
