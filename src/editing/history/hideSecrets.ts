const secretName = /password|token|hash|secret/i;

/** Removes all members whose name suggests a secret from the changes of a history entry, at any depth. */
export function hideSecrets(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(hideSecrets);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value)
      .filter(([name]) => !secretName.test(name))
      .map(([name, member]) => [name, hideSecrets(member)]),
  );
}
