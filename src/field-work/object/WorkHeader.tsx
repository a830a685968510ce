import type { ReactNode } from 'react';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { AddressLink } from '../../core/ui/AddressLink.tsx';
import { ObjectHeader } from '../../core/ui/ObjectHeader.tsx';
import { RecordBadge } from '../../offline/ui/RecordBadge.tsx';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import { objectState } from '../../offline/work/objectState.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ObjectWork } from './ObjectWork.ts';

export interface WorkHeaderProps {
  readonly work: ObjectWork;
  /** Whether to link the address to the map. Only on the object's start page, since the link takes more space. */
  readonly isPlaced?: boolean;
  readonly children?: ReactNode;
}

/** Names the object, or the open cable at the object, and shows the state of the object's work. */
export function WorkHeader({ work, isPlaced = false, children }: WorkHeaderProps) {
  const { t } = useTexts();
  const { object, snapshot, cable, remaining } = work;
  const address = cleanLabel(object.address, '');
  const { latitude, longitude } = object;
  const eyebrows = {
    Kvz: t('kvz'),
    Muffe: t(isHouseDistribution(object, snapshot) ? 'houseDistribution.badge' : 'network.muffe'),
    Pop: t('pop.title'),
  };
  return (
    <ObjectHeader
      eyebrow={eyebrows[object.kind]}
      title={
        cable ? nameCable(cable, remaining.cables) : nameObject({ label: object.label, kind: object.kind })
      }
      subtitle={
        isPlaced && address ? (
          <AddressLink address={address} latitude={latitude} longitude={longitude} />
        ) : (
          address
        )
      }
      status={objectState(object, snapshot)}
      progress={object.progress.percent}
      progressLabel={t('remaining.objectProgress')}
      delivery={<RecordBadge isPending={remaining.local} />}
    >
      {children}
    </ObjectHeader>
  );
}
