import type { ReactNode } from 'react';
import { nameDifference } from '../../core/display/cableTwins.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { ObjectHeader } from '../../core/ui/ObjectHeader.tsx';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import { objectState } from '../../offline/work/workStatus.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ObjectWork } from './ObjectWork.ts';

export interface WorkHeaderProps {
  readonly work: ObjectWork;
  readonly children?: ReactNode;
}

/** Which object it is, or which cable at it, and how the object's work stands. */
export function WorkHeader({ work, children }: WorkHeaderProps) {
  const { t } = useTexts();
  const { object, snapshot, cable, remaining } = work;
  const name = cleanLabel(cable?.label, nameObject({ label: object.label, kind: object.kind }));
  const eyebrows = {
    Kvz: t('kvz'),
    Muffe: t(isHouseDistribution(object, snapshot) ? 'houseDistribution.badge' : 'network.muffe'),
    Pop: t('pop.title'),
  };
  return (
    <ObjectHeader
      eyebrow={eyebrows[object.kind]}
      title={[name, cable && nameDifference(cable, remaining.cables)].filter(Boolean).join(' · ')}
      subtitle={cleanLabel(object.address, '')}
      status={objectState(object, snapshot)}
      progress={object.progress.percent}
      progressLabel={t('remaining.objectProgress')}
    >
      {children}
    </ObjectHeader>
  );
}
