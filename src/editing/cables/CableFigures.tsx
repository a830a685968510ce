import { formatMetres } from '../../core/display/formatMetres.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CableReadings } from './CableReadings.tsx';
import { cableMarkerLength, type MeteredCableEnd } from './cableEnds.ts';

interface Props {
  readonly name: string;
  readonly ends: readonly MeteredCableEnd[];
  /** Further facts about the cable, such as its other end or its drum. */
  readonly about?: string;
}

/**
 * The name of a cable, its length, and the markers from which the length is computed. The parent needs the class
 * "cable-meter".
 */
export function CableFigures({ name, ends, about }: Props) {
  const { t } = useTexts();
  const length = cableMarkerLength({ ends });
  return (
    <>
      <p className="name">
        <span className="read-out">{t('fieldPlan.meter')} · </span>
        <b>{name}</b>
      </p>
      <p className="length">
        <span className="read-out">{t('reziz.calculatedLength')}</span>{' '}
        {length === null ? <small>{t('meterNotSpecified')}</small> : <b>{formatMetres(length)}</b>}
      </p>
      <p className="about soft">
        <CableReadings ends={ends} />
        {about && ` · ${about}`}
      </p>
    </>
  );
}
