import type { MuffeCableWork } from '../../core/contracts/muffe.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { nameTarget } from './directions/nameTarget.ts';

type Direction = Pick<MuffeCableWork, 'connectionId' | 'physicalCable' | 'connection' | 'target'>;

/** Describes a direction in one line: its cable, and where the cable leads. `cables` are those at the closure. */
export function nameDirection(work: Direction, cables: readonly KnownCable[]): string {
  return `${nameDirectionCable(work, cables)} · ${nameTarget(work.target)}`;
}

export function nameDirectionCable(
  { connectionId, physicalCable, connection }: Omit<Direction, 'target'>,
  cables: readonly KnownCable[],
): string {
  const label = physicalCable?.cableDesignation || connection.lineIdentifier;
  return nameMentionedCableBesideEnds({ id: physicalCable?.id ?? connectionId, label }, cables);
}
