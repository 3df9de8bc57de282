/** A channel with a picture each morning. */
export default `
A: [photo:lake] {❤️96 🔥14}

A: [photo:aurora] 05:12 {🔥201 🤩66}

A: [photo:harbour] Before the first ferry {❤️74}

A: [photo:snow] {❤️133}

A: [photo:beach] 06:40 {👍41}

A: [photo:forest] Fog until nine, then this {❤️118 👏12}

A: [photo:city] {🔥55}

A: [photo:village] 07:05, bells included {❤️89}

A: [photo:mountain] {🤩102 ❤️99}
`;
