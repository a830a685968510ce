/** Works a value out once for each object, and forgets it with the object. */
export function oncePerObject<Source extends object, Value>(
  compute: (source: Source) => Value,
): (source: Source) => Value {
  const values = new WeakMap<Source, { readonly value: Value }>();
  return (source) => {
    const known = values.get(source) ?? { value: compute(source) };
    values.set(source, known);
    return known.value;
  };
}
