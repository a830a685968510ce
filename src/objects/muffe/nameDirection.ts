import type { MuffeCableWork } from '../../core/contracts/muffe.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameObject } from '../../core/display/nameObject.ts';

/** A direction in one line: its cable and where that leads. */
export function nameDirection({ connection, target }: Pick<MuffeCableWork, 'connection' | 'target'>): string {
  const line = nameObject({ label: connection.lineIdentifier });
  return [line, cleanLabel(target.label, ''), cleanLabel(target.address, '')].filter(Boolean).join(' · ');
}
