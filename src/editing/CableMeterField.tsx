/*
 * Shows a cable's length in one row, with its markers if asked, and a button that opens
 * `CableMeterDialog`. Values that the caller leaves out get their defaults here and go on to the
 * dialog. The dialog is mounted only while `isOpen`, so each opening starts from the current props
 * and forgets what was typed and not saved.
 */
import { Ruler } from 'lucide-react';
import { useState } from 'react';
import { formatReading } from '../core/display/decimals.ts';
import { useTexts } from '../translations/useTexts.ts';
import { CableMeterDialog, type CableMeterValues } from './CableMeterDialog.tsx';
import { cableEndBySide, cableMarkerLength, type MeteredCableEnd } from './cableEnds.ts';

/**
 * Only the name, the ends and `onSave` are required; the `Pick` keeps them so although `Partial`
 * makes the same keys optional.
 */
type Props<End extends MeteredCableEnd> = Pick<CableMeterValues<End>, 'name' | 'ends' | 'onSave'> &
  Partial<CableMeterValues<End>> & {
    /** Shows both markers beside the length. */
    readonly showMarkers?: boolean;
  };

/** The markers, labels and drum of one cable, and the dialog that records them. */
export function CableMeterField<End extends MeteredCableEnd>(props: Props<End>) {
  const { name, ends, disabled = false, showMarkers = false, drums = [] } = props;
  const { rezizCount = null, currentDrumId = null, onSave } = props;
  const { t, locale } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  // Undefined without a current drum, or if it is not among `drums`; the title then leaves it out.
  const drum = drums.find(({ id }) => id === currentDrumId);
  // Taken from the ends in the props, so it changes only once the caller passes new ones.
  const length = cableMarkerLength({ ends });
  // Found by side, so the order of `ends` doesn't matter. A missing side leaves its label empty.
  const [endA, endB] = [cableEndBySide({ ends }, 'A'), cableEndBySide({ ends }, 'B')];

  // An empty text means that there is no reading, which gets words of its own instead of a unit
  // without a number.
  function inMetres(reading: MeteredCableEnd['marker']) {
    const text = formatReading(reading, locale);
    return text === '' ? t('meterNotSpecified') : `${text} ${t('meterUnit')}`;
  }

  return (
    <div className="record-row">
      <div className="grow">
        <p>
          {t('fieldPlan.meter')} · {name}
          {drum && (
            <>
              {' · '}
              <b>
                {drum.drumNumber} ({drum.rezizCount}F)
              </b>
            </>
          )}
        </p>
        {showMarkers ? (
          <dl className="readings">
            <dt>
              {t('offlineField.markerStart')}
              <div>{endA?.endpointLabel}</div>
            </dt>
            <dd>{inMetres(endA?.marker)}</dd>
            <dt>
              {t('offlineField.markerEnd')}
              <div>{endB?.endpointLabel}</div>
            </dt>
            <dd>{inMetres(endB?.marker)}</dd>
            <dt>{t('reziz.calculatedLength')}</dt>
            <dd>{inMetres(length)}</dd>
          </dl>
        ) : (
          <b>{length === null ? t('notSpecified') : `${formatReading(length, locale)} m`}</b>
        )}
      </div>
      <button type="button" disabled={disabled || ends.length === 0} onClick={() => setIsOpen(true)}>
        <Ruler size={20} aria-hidden />
        {t('edit')}
      </button>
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
