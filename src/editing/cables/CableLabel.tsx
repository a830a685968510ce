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
  /** From whose side it is seen; without one from the first end. */
  readonly objectId?: string;
  /** Its name among others, where those are known. */
  readonly name?: string;
  /** Where it stands below the cable's name. */
  readonly withoutName?: boolean;
  /** Where it stands below the name of the other end. */
  readonly withoutTarget?: boolean;
  /** Where one comes back to after reading a marker. */
  readonly withReadings?: boolean;
}

/** A cable in one line: its name, its fibres, where it leads, and its duct on this side, where it has one. */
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
          <CableReadings ends={ends} />
        </>
      )}
    </span>
  );
}
