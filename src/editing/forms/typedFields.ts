import { type DecimalLimits, formatReading, type Reading, readDecimal } from '../../core/display/decimals.ts';

/** The limits of those fields of a form that contain numbers. */
export type NumberFields<Values> = { readonly [Name in keyof Values]?: DecimalLimits };

/** The fields of a form as they are typed, with numbers and choices as text. */
export type TypedFields<Values, Numbers> = {
  readonly [Name in keyof Values]: Name extends keyof Numbers
    ? string
    : Values[Name] extends string
      ? string
      : Values[Name];
};

/** How the numbers of a form are read and written. */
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

/** Converts the texts of number fields to numbers; 'invalid' if a text can't be read. */
export function readFields(fields: object, { limits }: NumberFormat): Readonly<Record<string, unknown>> {
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]: [string, unknown]) => {
      const limit = limits[name];
      return [name, limit ? readDecimal(String(value), limit) : value];
    }),
  );
}

/**
 * Returns the fields as the server will return them: texts as in the request body, and numbers in their usual
 * format.
 */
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
