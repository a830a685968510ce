import { formatMetres } from '../../core/display/formatMetres.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { cableEndBySide, type MeteredCableEnd, markerNumber } from './cableEnds.ts';
import '../editing.css';

interface Props {
  readonly ends: readonly MeteredCableEnd[];
}

/** The markers at both ends of a cable, beginning with the near end: "20 m → ?". */
export function CableReadings({ ends }: Props) {
  const { t } = useTexts();

  const [a, b] = [cableEndBySide({ ends }, 'A'), cableEndBySide({ ends }, 'B')];
  const markerA = drawMarker('offlineField.markerStart', a);
  const markerB = drawMarker('offlineField.markerEnd', b);
  const isFromB = b?.isNear && !a?.isNear;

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
      {isFromB ? markerB : markerA} → {isFromB ? markerA : markerB}
    </span>
  );
}
