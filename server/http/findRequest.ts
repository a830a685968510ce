/*
 * Matches a method and path against the request definitions, comparing the parts between slashes
 * one by one. Candidates are sorted by their number of variable parts and the first one wins; with
 * equal numbers the order of the definitions decides, since sorting is stable. No match ends in a
 * 404.
 */
import { Refusal } from '../Refusal.ts';
import type { RequestDefinition } from './request.ts';

/** Finds the definition for a path, with the values of its variable parts. Literal parts win over variable ones. */
export function findRequest(requests: readonly RequestDefinition[], method: string, path: string) {
  const parts = path.split('/');
  const matches = requests
    .filter((request) => request.method === method)
    .map((definition) => ({ definition, parameters: matchParts(definition.path.split('/'), parts) }))
    .filter((match) => match.parameters !== undefined)
    .sort((a, b) => countVariables(a.definition) - countVariables(b.definition));
  const [best] = matches;
  if (best?.parameters === undefined) throw new Refusal(404, 'NOT_FOUND');
  return { definition: best.definition, parameters: best.parameters };
}

function matchParts(pattern: string[], parts: string[]): Record<string, string> | undefined {
  if (pattern.length !== parts.length) return undefined;
  const parameters: Record<string, string> = {};
  for (const [index, name] of pattern.entries()) {
    const part = parts[index] ?? '';
    // Decoding comes after the split, so an encoded slash stays inside its value: `a%2Fb` is one
    // part and becomes `a/b`.
    if (name.startsWith(':')) parameters[name.slice(1)] = decode(part);
    else if (name !== part) return undefined;
  }
  return parameters;
}

function countVariables(definition: RequestDefinition): number {
  // One more than the number of colons, which is enough for sorting: `/projects/:projectId` gives
  // 2, `/projects/new` gives 1.
  return definition.path.split(':').length;
}

function decode(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    throw new Refusal(404, 'NOT_FOUND');
  }
}
