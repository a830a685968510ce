import { objectPath } from '../../core/display/objectPath.ts';
import { MenuGrid } from '../../core/ui/MenuGrid.tsx';
import { CompactWorkWarnings } from '../remaining/CompactWorkWarnings.tsx';
import { RefusedWorkLink } from '../remaining/RefusedWorkLink.tsx';
import { findRefusedWork } from './findRefusedWork.ts';
import { listTaskTiles } from './listTaskTiles.ts';
import type { ObjectWork } from './ObjectWork.ts';
import { WorkHeader } from './WorkHeader.tsx';

interface Props {
  readonly work: ObjectWork;
  readonly canOpenDetails: boolean;
}

/** The start page of an object, with tiles for the tasks there. */
export function ObjectTaskMenu({ work, canOpenDetails }: Props) {
  const path = objectPath(work.stored.project.id, work.object.kind, work.object.id);
  const refused = findRefusedWork(work);
  return (
    <>
      <WorkHeader work={work} isPlaced>
        {refused && <RefusedWorkLink operation={refused} projectId={work.stored.project.id} />}
        <CompactWorkWarnings work={work.remaining} />
      </WorkHeader>
      <MenuGrid items={listTaskTiles(work, { path, canOpenDetails })} />
    </>
  );
}
