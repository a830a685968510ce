import { type DecimalLimits, formatReading, type Reading, readDecimal } from '../../core/display/decimals.ts';

/** Which fields of a form hold numbers. */
export type NumberFields<Values> = { readonly [Name in keyof Values]?: DecimalLimits };

/** Fields as they are typed: numbers and choices as text. */
export type TypedFields<Values, Numbers> = {
  readonly [Name in keyof Values]: Name extends keyof Numbers
    ? string
    : Values[Name] extends string
      ? string
      : Values[Name];
};

/** What a form's numbers are read by. */
export interface NumberFormat {
  readonly limits: Readonly<Record<string, DecimalLimits | undefined>>;
  readonly locale: string;
}

export function typeFields<Values extends object, Numbers>(
  values: Values,
  { limits, locale }: NumberFormat,
): TypedFields<Values, Numbers> {
  const fields = Object.entries(values).map(([name, value]: [string, unknown]) => [
    name,
    limits[name] ? formatReading(value as Reading, locale) : value,
  ]);
  return Object.fromEntries(fields) as TypedFields<Values, Numbers>;
}

/** The numbers as numbers; 'invalid' where one can't be read. */
export function readFields(fields: object, { limits }: NumberFormat): Readonly<Record<string, unknown>> {
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]: [string, unknown]) => {
      const limit = limits[name];
      return [name, limit ? readDecimal(String(value), limit) : value];
    }),
  );
}

/** The fields as they will come back from the server: texts as the body has them, numbers written one way. */
export function tidyFields<Fields extends object>(
  fields: Fields,
  body: object,
  format: NumberFormat,
): Fields {
  const sent = new Map(Object.entries(body));
  const values = Object.entries(readFields(fields, format)).map(([name, value]) => {
    const text = sent.get(name);
    return [name, typeof value !== 'string' ? value : typeof text === 'string' ? text : value.trim()];
  });
  return { ...fields, ...typeFields(Object.fromEntries(values), format) };
}
