import type { MuffeCableWork } from '../../core/contracts/muffe.ts';
import { nameCableText } from '../../core/display/markCable.ts';
import { nameTarget } from './directions/nameTarget.ts';

/** A direction in one line: its cable and where that leads. */
export function nameDirection(work: Pick<MuffeCableWork, 'physicalCable' | 'connection' | 'target'>): string {
  const { physicalCable, connection, target } = work;
  const cable = nameCableText(physicalCable?.cableDesignation || connection.lineIdentifier);
  return `${cable} · ${nameTarget(target)}`;
}
