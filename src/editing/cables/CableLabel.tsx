import type { CableConnection } from '../../core/contracts/cables.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameCableBesideEnds } from '../../core/display/nameCable.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CableReadings } from './CableReadings.tsx';
import { isMetered } from './cableEnds.ts';
import { DuctLabel } from './DuctLabel.tsx';

interface Props {
  readonly cable: Pick<CableConnection, 'id' | 'ends' | 'rezizCount' | 'cableDesignation' | 'lineIdentifier'>;
  /** The object from which the cable is seen. By default, the cable is seen from its first end. */
  readonly objectId?: string;
  /** The cable's display name. Without it, the label can't tell the cable apart from others with the same name. */
  readonly name?: string;
  /** Whether to omit the cable's name, because it is shown above. */
  readonly withoutName?: boolean;
  /** Whether to omit the other end, because it is named above. */
  readonly withoutTarget?: boolean;
  /** Whether to show the markers, for lists to which users return after recording one. */
  readonly withReadings?: boolean;
}

/** Describes a cable in one line: its name, number of fibres and other end, and the duct at this end. */
export function CableLabel(props: Props) {
  const { cable, objectId, name } = props;
  const { withoutName = false, withoutTarget = false, withReadings = false } = props;
  const { ends, rezizCount } = cable;
  const { t } = useTexts();
  const thisEnd = ends.find(({ endpoint }) => endpoint.id === objectId) ?? ends[0];
  const otherEnd = ends.find((end) => end !== thisEnd)?.endpoint;
  const target = otherEnd && [
    nameObject({ label: otherEnd.label, kind: otherEnd.type }),
    cleanLabel(otherEnd.address, ''),
  ];
  return (
    <span>
      {!withoutName && (
        <>
          <b>{name || nameCableBesideEnds(cable, [cable])}</b> ·{' '}
        </>
      )}
      {rezizCount === null ? t('reziz.unconfigured') : `${rezizCount}F`}
      {target && !withoutTarget && ` → ${target.filter(Boolean).join(' · ')}`}
      {thisEnd?.bundle && ` · ${thisEnd.bundle.designation}`}
      {thisEnd?.microduct && (
        <>
          {' · '}
          <DuctLabel duct={thisEnd.microduct} />
        </>
      )}
      {withReadings && isMetered(ends) && (
        <>
          {' · '}
          <CableReadings ends={ends.map((end) => ({ ...end, isNear: end === thisEnd }))} />
        </>
      )}
    </span>
  );
}
