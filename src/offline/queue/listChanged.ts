import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import type { RecordValues } from '../offlineTypes.ts';
import { type OperationContent, statedValues } from '../packages/findStoredValues.ts';

interface Entry {
  readonly wire: Omit<OperationContent, 'objectId'>;
  readonly seen?: RecordValues | undefined;
}

/** What the user has entered: a dialog also sends along what nobody touched. */
export function listChanged({ wire, seen }: Entry): [string, unknown][] {
  const stated = Object.entries(statedValues(wire));
  if (!seen) return stated;
  return stated.filter(([name, value]) => canonicalJson(value ?? null) !== canonicalJson(seen[name] ?? null));
}
