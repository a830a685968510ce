import { objectPath } from '../../core/display/objectPath.ts';
import { MenuGrid } from '../../core/ui/MenuGrid.tsx';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { CompactWorkWarnings } from '../remaining/CompactWorkWarnings.tsx';
import { listTaskTiles } from './listTaskTiles.ts';
import type { ObjectWork } from './ObjectWork.ts';
import { WorkHeader } from './WorkHeader.tsx';

interface Props {
  readonly work: ObjectWork;
  /** The whole queue. */
  readonly operations: readonly QueuedOperation[];
  readonly canOpenDetails: boolean;
}

/** An object with the ways into its work. */
export function ObjectTaskMenu({ work, operations, canOpenDetails }: Props) {
  const path = objectPath(work.stored.project.id, work.object.kind, work.object.id);
  return (
    <>
      <WorkHeader work={work}>
        <CompactWorkWarnings work={work.remaining} />
      </WorkHeader>
      <MenuGrid items={listTaskTiles(work, { path, operations, canOpenDetails })} />
    </>
  );
}
