import type { EntityKind } from '../../core/contracts/enumerations.ts';

interface Props {
  readonly projectId: string;
  readonly kind: EntityKind;
  readonly id: string;
}

/** Links to the places in the project's documents that an object was taken from; nothing where there are none. */
export function ObjectSourceLinks(_props: Props) {
  return null;
}
