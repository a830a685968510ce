import { memo, useCallback } from 'react';
import type { User } from '../../core/contracts/accounts.ts';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { isUsablePackage } from '../../offline/packages/isUsablePackage.ts';
import { releaseSplices } from '../../offline/work/releaseSplices.ts';
import type { BlockProps, ObjectWork } from '../object/ObjectWork.ts';
import { queueSplice } from '../object/queueSplice.ts';
import { SplicePhotoButtons } from '../object/SplicePhotoButtons.tsx';
import { LegacyDirections } from './closure/LegacyDirections.tsx';
import type { SpliceRow } from './closure/MuffeSpliceModel.ts';
import { MuffeSpliceWorkbench } from './closure/MuffeSpliceWorkbench.tsx';
import { nameRow } from './closure/spliceWords.ts';
import { PopSpliceWizard } from './pop/PopSpliceWizard.tsx';
import { RefusedSplices } from './RefusedSplices.tsx';

interface Props extends BlockProps {
  readonly role: User['role'];
  /** Whether the splices are the only content of the page. */
  readonly isPage: boolean;
}

/**
 * The splices of the open closure or POP, which a crew records with or without a connection. Memoized, so that
 * messages on the screen don't rerender them.
 */
export const FieldSplicePlan = memo(function FieldSplicePlan({ role, isPage, ...block }: Props) {
  const { work, writes, isBusy, onComment } = block;
  const isOnline = useIsOnline();
  const { object, snapshot, stored, remaining } = work;
  const { project } = stored;
  const path = objectPath(project.id, object.kind, object.id);
  const canOpenPlan = role === 'ADMIN' && isOnline;
  const renderPhotoButtons = useCallback(
    (assignment: WorkAssignment, label?: string) => (
      <SplicePhotoButtons
        assignment={assignment}
        projectId={project.id}
        object={object}
        label={label}
        onComment={onComment}
      />
    ),
    [project.id, object, onComment],
  );
  const renderPhotoButton = useCallback(
    (row: SpliceRow) => renderPhotoButtons(row.raw, nameRow(row)),
    [renderPhotoButtons],
  );
  const onComplete = useCallback(
    ({ raw }: SpliceRow, showStored: () => Promise<void>) =>
      queueSplice(writes, 'SPLICE_COMPLETE', raw, showStored),
    [writes],
  );

  if (object.kind === 'Pop') {
    return (
      <>
        <RefusedSplices work={work} />
        <PopSpliceWizard
          projectId={project.id}
          projectName={project.name}
          task={releaseSplices(object, stored, work.queue)}
          snapshot={snapshot}
          cables={remaining.cables}
          operations={listUnseenOperations(work)}
          busy={isBusy}
          adminHref={canOpenPlan ? `${path}/splice-plan?onlineDetails=1` : undefined}
          onExecute={(operationType, assignment) => queueSplice(writes, operationType, assignment)}
          renderEvidence={renderPhotoButtons}
        />
      </>
    );
  }
  return (
    <MuffeSpliceWorkbench
      work={work}
      isPage={isPage}
      isBusy={isBusy}
      isReadOnly={!isUsablePackage(stored)}
      adminHref={canOpenPlan ? `${path}/details` : undefined}
      onComplete={onComplete}
      renderPhotoButton={renderPhotoButton}
      legacyList={<LegacyDirections {...block} />}
    />
  );
});

/**
 * The project's undelivered operations, including refused ones, which the crew has to see. Also contains delivered
 * operations that the package doesn't include yet.
 */
function listUnseenOperations({ queue, operations, stored }: ObjectWork) {
  const unseen = new Set(operations);
  return queue.filter(
    (operation) =>
      operation.wire.projectId === stored.project.id &&
      (operation.syncStatus !== 'SYNCED' || unseen.has(operation)),
  );
}
