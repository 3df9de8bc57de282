interface Names {
  readonly first_name: string;
  readonly last_name: string;
}

export const fullName = ({ first_name, last_name }: Names) => `${first_name} ${last_name}`.trim();

/**
 * The two names that Telegram keeps, out of the one that was edited. A first name of several words stays whole when
 * it wasn't touched; else the first word is the first name.
 */
export function splitName(edited: string, before: Names): Names {
  const { first_name } = before;
  if (first_name !== "" && `${edited} `.startsWith(`${first_name} `))
    return { first_name, last_name: edited.slice(first_name.length).trim() };
  const [first = "", ...rest] = edited.trim().split(/\s+/);
  return { first_name: first, last_name: rest.join(" ") };
}
