/** Le marché du samedi et ceux qui le font vivre. */
export default `
jour = samedi | dimanche matin | jeudi soir | mercredi
plat = une tarte aux poireaux | un gratin | des crêpes | une soupe à l'oignon
lieu = la place | la halle | le quai | l'atelier

A: Qui vient au marché {jour} ?
B: Moi, mais pas avant neuf heures !
A: À neuf heures, il n'y a plus de fraises
B: Huit heures et demie alors 😅 {😁2}

A: [photo:bread] Première fournée, elle chante encore
B: On sent l'odeur d'ici
C: Garde-m'en deux, s'il te plaît
A^3: C'est noté, au nom de « deux s'il te plaît » {❤️4}

A: J'ai fait {plat}. Il en reste pour quatre personnes
B: Nous sommes trois
A: Parfait, je mange deux parts

A: Tu as vu {lieu} ce matin ?
B: [photo:harbour] Oui ! La lumière était incroyable
A: On dirait un tableau {❤️3}

A: Quelqu'un a retrouvé mon parapluie ? Bleu, un peu tordu
B: Il est chez le fromager depuis trois semaines
A: Il doit bien se porter alors {😁5}

A: Répétition {jour} à vingt heures, avec l'accordéon
B: Et les voisins ?
A: Ils chantent le refrain

A: Petite question de grammaire : « après que » + indicatif ?
B: Indicatif, toujours. Même si l'oreille proteste
A: Mon oreille proteste énormément {😁3}

A: [voice:9]
B: C'est très joli. C'est toi ?
A: C'est le chien et moi

A: N'oubliez pas : **{jour}, {lieu}, 18 h 30**. Apportez un verre et une chaise
B: Et une histoire ?
A: Et une histoire, bien sûr

A: Le fromager a changé de place
B: Où est-il ?
A: Entre le miel et le monsieur qui vend des horloges
C: Suivez l'odeur, vous ne pouvez pas vous tromper {😁4}

A: J'ai oublié mon panier sur {lieu}
B: Il t'attend sous le banc, avec une salade dedans
A: Je n'avais pas acheté de salade
B: Alors c'est un cadeau

A: Il pleut. On annule ?
B: Jamais. On ajoute des parapluies
C: Et du vin chaud
A: Alors on n'annule pas {👍6}

A: [photo:garden] Les premières tomates !
B: Elles sont vertes
A: Elles sont optimistes

A: Quel est le secret de {plat} ?
B: Le temps
C: Le beurre
B: Le temps et le beurre {❤️5}

A: Ma fille demande pourquoi la lune nous suit
B: Parce qu'elle n'a rien d'autre à faire le soir
A: Elle trouve que c'est une bonne réponse

A: Train de 8 h 04 supprimé, le suivant à 8 h 34
B: Une demi-heure de café, donc
A: Exactement. Je suis au comptoir

A: Qui a gagné aux boules hier ?
B: La pluie
C: Quinze à rien
`;
