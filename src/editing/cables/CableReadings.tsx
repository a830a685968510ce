import { formatMetres } from '../../core/display/formatMetres.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { cableEndBySide, type MeteredCableEnd, markerNumber } from './cableEnds.ts';
import '../editing.css';

interface Props {
  readonly ends: readonly MeteredCableEnd[];
}

/** The markers at both ends of a cable: "20 m → ?". */
export function CableReadings({ ends }: Props) {
  const { t } = useTexts();

  function drawMarker(label: TextKey, end: MeteredCableEnd | undefined) {
    const isRead = end !== undefined && markerNumber(end) !== null;
    return (
      <span>
        <span className="read-out">
          {t(label)} {!isRead && t('meterNotSpecified')}
        </span>
        {isRead ? formatMetres(end.marker) : <span aria-hidden>?</span>}
      </span>
    );
  }

  return (
    <span className="cable-readings">
      {drawMarker('offlineField.markerStart', cableEndBySide({ ends }, 'A'))} →{' '}
      {drawMarker('offlineField.markerEnd', cableEndBySide({ ends }, 'B'))}
    </span>
  );
}
