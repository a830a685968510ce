import type { CableConnection } from '../core/contracts/cables.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { nameObject } from '../core/display/nameObject.ts';
import { useTexts } from '../translations/useTexts.ts';
import { DuctLabel } from './DuctLabel.tsx';

interface Props {
  readonly cable: Pick<CableConnection, 'ends' | 'rezizCount' | 'cableDesignation'>;
  /** From whose side it is seen; without one from the first end. */
  readonly objectId?: string;
  /** What tells it from others between the same points, where they are called alike. */
  readonly difference?: string;
  /** Where it stands below the name of the other end. */
  readonly withoutTarget?: boolean;
}

/** A cable in one line: its duct on this side, its fibres, and where it leads. */
export function CableLabel({ cable, objectId, difference, withoutTarget = false }: Props) {
  const { ends, rezizCount, cableDesignation } = cable;
  const { t } = useTexts();
  const thisEnd = ends.find(({ endpoint }) => endpoint.id === objectId) ?? ends[0];
  const otherEnd = ends.find((end) => end !== thisEnd)?.endpoint;
  return (
    <span>
      {thisEnd?.bundle?.designation ?? t('reziz.unbound')} ·{' '}
      {thisEnd?.microduct ? <DuctLabel duct={thisEnd.microduct} /> : t('notSpecified')} ·{' '}
      <b>{rezizCount === null ? t('reziz.unconfigured') : `${rezizCount}F`}</b>
      {otherEnd &&
        !withoutTarget &&
        ` → ${nameObject({ label: otherEnd.label, kind: otherEnd.type })} · ${cleanLabel(otherEnd.address, '')}`}
      {cableDesignation && ` · ${cableDesignation}`}
      {difference && ` · ${difference}`}
    </span>
  );
}
