import { Ruler } from 'lucide-react';
import { useState } from 'react';
import { formatReading } from '../../core/display/decimals.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CableMeterDialog, type CableMeterValues } from './CableMeterDialog.tsx';
import { cableEndBySide, cableMarkerLength, type MeteredCableEnd } from './cableEnds.ts';

type Props<End extends MeteredCableEnd> = Pick<CableMeterValues<End>, 'name' | 'ends' | 'onSave'> &
  Partial<CableMeterValues<End>> & {
    /** Shows both markers beside the length. */
    readonly showMarkers?: boolean;
    /** What there is to say of the cable beside its name. */
    readonly about?: string;
  };

/** The markers, labels and drum of one cable, and the dialog that records them. */
export function CableMeterField<End extends MeteredCableEnd>(props: Props<End>) {
  const { name, about, ends, disabled = false, showMarkers = false, drums = [] } = props;
  const { rezizCount = null, currentDrumId = null, onSave } = props;
  const { t, locale } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const drum = drums.find(({ id }) => id === currentDrumId);
  const length = cableMarkerLength({ ends });
  const [endA, endB] = [cableEndBySide({ ends }, 'A'), cableEndBySide({ ends }, 'B')];

  const inMetres = (reading: MeteredCableEnd['marker']) => formatMetres(reading);
  const unread = t('meterNotSpecified');
  const facts = [about, drum && `${drum.drumNumber} (${drum.rezizCount}F)`].filter(Boolean).join(' · ');

  function drawMarker(label: TextKey, marker: MeteredCableEnd['marker']) {
    const isRead = formatReading(marker, locale) !== '';
    return (
      <span className="marker">
        <span className="read-out">
          {t(label)} {!isRead && unread}
        </span>
        {isRead ? inMetres(marker) : <span aria-hidden>?</span>}
      </span>
    );
  }

  return (
    <div className="cable-meter">
      <p className="name">
        <span className="read-out">{t('fieldPlan.meter')} · </span>
        <b>{name}</b>
      </p>
      <p className="length">
        <span className="read-out">{t('reziz.calculatedLength')}</span>{' '}
        {length === null ? <small>{unread}</small> : <b>{inMetres(length)}</b>}
      </p>
      <p className="about soft">
        {showMarkers && (
          <>
            {drawMarker('offlineField.markerStart', endA?.marker)} →{' '}
            {drawMarker('offlineField.markerEnd', endB?.marker)}
          </>
        )}
        {showMarkers && facts && ' · '}
        {facts}
      </p>
      <IconButton
        icon={Ruler}
        label={t('edit')}
        disabled={disabled || ends.length === 0}
        onPress={() => setIsOpen(true)}
      />
      {isOpen && (
        <CableMeterDialog
          name={name}
          ends={ends}
          disabled={disabled}
          drums={drums}
          rezizCount={rezizCount}
          currentDrumId={currentDrumId}
          onSave={onSave}
          onClose={() => setIsOpen(false)}
        />
      )}
    </div>
  );
}
