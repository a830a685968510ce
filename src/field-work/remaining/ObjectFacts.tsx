import type { WorkObject } from '../../core/contracts/work.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import { ObjectState } from '../../offline/ui/ObjectState.tsx';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';
import { remainingWorkStatus } from '../../offline/work/workStatus.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function ObjectName({ object, snapshot }: Pick<ObjectRemainingWork, 'object' | 'snapshot'>) {
  const { t } = useTexts();
  return (
    <>
      {nameObject({ label: object.label, kind: object.kind })}
      {isHouseDistribution(object, snapshot) && ` · ${t('houseDistribution.badge')}`}
    </>
  );
}

export function ObjectStatus({ work }: { readonly work: ObjectRemainingWork }) {
  const { object, snapshot } = work;
  return (
    <ObjectState object={object} snapshot={snapshot} isBlocked={remainingWorkStatus(work) === 'BLOCKED'} />
  );
}

export function ObjectProgress({ progress }: Pick<WorkObject, 'progress'>) {
  const { t } = useTexts();
  return <ProgressBar value={progress.percent} label={t('remaining.objectProgress')} />;
}
