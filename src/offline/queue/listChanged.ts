import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import type { RecordValues } from '../offlineTypes.ts';
import { type OperationContent, statedValues } from '../packages/findStoredValues.ts';

export interface Entered {
  readonly wire: OperationContent;
  /** What the screens showed for each value that the operation sets. */
  readonly seen?: RecordValues | undefined;
}

/** The values that the user has really changed: a dialog also sends the fields that were left as they were. */
export function listChanged({ wire, seen }: Entered): [string, unknown][] {
  const stated = Object.entries(statedValues(wire));
  if (!seen) return stated;
  return stated.filter(([name, value]) => canonicalJson(value ?? null) !== canonicalJson(seen[name] ?? null));
}
