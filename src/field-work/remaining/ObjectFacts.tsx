import type { WorkObject } from '../../core/contracts/work.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';
import { remainingWorkStatus } from '../../offline/work/workStatus.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isHouseDistribution } from '../isHouseDistribution.ts';

export function ObjectName({ object, snapshot }: Pick<ObjectRemainingWork, 'object' | 'snapshot'>) {
  const { t } = useTexts();
  return (
    <>
      {cleanLabel(object.label, object.kind)}
      {isHouseDistribution(object, snapshot) && ` · ${t('houseDistribution.badge')}`}
    </>
  );
}

export function ObjectStatus({ work }: { readonly work: ObjectRemainingWork }) {
  const { t } = useTexts();
  const status = remainingWorkStatus(work);
  return <StatusBadge status={status} label={status === 'BLOCKED' ? t('remaining.attention') : undefined} />;
}

export function ObjectProgress({ progress }: Pick<WorkObject, 'progress'>) {
  const { t } = useTexts();
  return <ProgressBar value={progress.percent} label={t('remaining.objectProgress')} />;
}
