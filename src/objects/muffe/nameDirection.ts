import type { MuffeCableWork } from '../../core/contracts/muffe.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { nameTarget } from './directions/nameTarget.ts';

/** A direction in one line: its cable and where that leads. */
export function nameDirection({ connection, target }: Pick<MuffeCableWork, 'connection' | 'target'>): string {
  return `${nameObject({ label: connection.lineIdentifier })} · ${nameTarget(target)}`;
}
