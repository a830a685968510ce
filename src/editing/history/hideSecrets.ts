const secretName = /password|token|hash|secret/i;

/** What a history entry tells of a change, without the members that are named after a secret, however deep they lie. */
export function hideSecrets(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(hideSecrets);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value)
      .filter(([name]) => !secretName.test(name))
      .map(([name, member]) => [name, hideSecrets(member)]),
  );
}
