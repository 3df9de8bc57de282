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
`;
