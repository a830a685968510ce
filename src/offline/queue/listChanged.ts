import { canonicalJson } from '../../core/contracts/canonicalJson.ts';
import type { RecordValues } from '../offlineTypes.ts';
import { type OperationContent, statedValues } from '../packages/findStoredValues.ts';

export interface Entered {
  readonly wire: OperationContent;
  /** What the screens showed of all that it states. */
  readonly seen?: RecordValues | undefined;
}

/** What the user has entered: a dialog also sends along what nobody touched. */
export function listChanged({ wire, seen }: Entered): [string, unknown][] {
  const stated = Object.entries(statedValues(wire));
  if (!seen) return stated;
  return stated.filter(([name, value]) => canonicalJson(value ?? null) !== canonicalJson(seen[name] ?? null));
}
