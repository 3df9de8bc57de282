import type { secretConstructors } from "./secretConstructors.ts";
import type { constructors, methods } from "./table.ts";

/** 64-bit numbers are read as `number` where that is exact. */
export type Long = number | bigint;

type Constructors = typeof constructors & typeof secretConstructors;
type Methods = typeof methods;
export type MethodName = keyof Methods;

type TypeOf<Line extends string> = Line extends `${string} ${infer Type} ${string}`
  ? Type
  : Line extends `${string} ${infer Type}`
    ? Type
    : never;
type FieldsOf<Line extends string> = Line extends `${string} ${string} ${infer Fields}` ? Fields : "";

/** By type, the names of its constructors. */
type NamesOf<Type> = {
  [Name in keyof Constructors]: TypeOf<Constructors[Name]> extends Type ? Name : never;
}[keyof Constructors];

interface Plain {
  readonly int: number;
  readonly long: Long;
  readonly double: number;
  readonly string: string;
  readonly bytes: Buffer;
  readonly true: boolean;
  readonly Bool: boolean;
  readonly int128: Buffer;
  readonly int256: Buffer;
}

type Way = "read" | "written";

type Value<Type, In extends Way> = Type extends keyof Plain
  ? Plain[Type]
  : Type extends `${"V" | "v"}ector<${infer Element}>`
    ? readonly Value<Element, In>[]
    : { [Name in NamesOf<Type>]: Made<Name, In> }[NamesOf<Type>];

type Words<Text extends string, Found = never> = Text extends `${infer First} ${infer Rest}`
  ? Words<Rest, Found | First>
  : Found | Text;
type NameOf<Field> = Field extends `${infer Name}:${string}` ? Name : never;

/** Lists may be left out when they are empty. */
type Optional<Field, In extends Way> = Field extends `${string}:#`
  ? never
  : Field extends `${string}?${string}`
    ? Field
    : In extends "written"
      ? Extract<Field, `${string}:${"V" | "v"}ector<${string}`>
      : never;
type Required<Field, In extends Way> = Exclude<Field, `${string}:#` | Optional<Field, In>>;

type Typed<Field, In extends Way> = Field extends `${string}:${string}?${infer Type}`
  ? Value<Type, In>
  : Field extends `${string}:${infer Type}`
    ? Value<Type, In>
    : never;

type Fields<Field, In extends Way> = {
  readonly [One in Required<Field, In> as NameOf<One>]: Typed<One, In>;
} & { readonly [One in Optional<Field, In> as NameOf<One>]?: Typed<One, In> | undefined };

type Made<Name extends keyof Constructors, In extends Way> = { readonly _: Name } & Fields<
  Words<FieldsOf<Constructors[Name]>>,
  In
>;

/** What a server writes: any value of a type such as "Message" or "Vector<Update>". */
export type Written<Type> = Value<Type, "written">;

/** What a server reads. */
export type Read<Type> = Value<Type, "read">;

/** A method's call. */
export type Query<Name extends MethodName = MethodName> = {
  [One in Name]: { readonly _: One } & Fields<Words<FieldsOf<Methods[One]>>, "read">;
}[Name];

/** A method's answer. */
export type Answer<Name extends MethodName> = Written<TypeOf<Methods[Name]>>;
