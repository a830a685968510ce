/** Memoizes a function by its argument object. The cache is weak, so a value is released with its object. */
export function memoizeByReference<Source extends object, Value>(
  compute: (source: Source) => Value,
): (source: Source) => Value {
  const values = new WeakMap<Source, { readonly value: Value }>();
  return (source) => {
    const known = values.get(source) ?? { value: compute(source) };
    values.set(source, known);
    return known.value;
  };
}
