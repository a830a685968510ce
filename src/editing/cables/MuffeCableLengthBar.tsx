import { Ruler } from 'lucide-react';
import { useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { CableFigures } from './CableFigures.tsx';
import { CableLengthDialog, type CableLengthProps } from './CableLengthDialog.tsx';
import { cableMarkerLength, isMetered, type MeteredCableEnd, nameFarEnd } from './cableEnds.ts';
import type { CableLengthSave } from './cableLengthEntry.ts';
import '../editing.css';

type Props<End extends MeteredCableEnd> = Omit<CableLengthProps<End>, 'disabled'> & {
  readonly disabled?: boolean;
  readonly loading?: boolean;
  /** Number of the closure's cables, if `rows` may contain only the first of them. */
  readonly total?: number | undefined;
};

/** Shows how many cables of a closure have a known length, with a dialog that records their markers. */
export function MuffeCableLengthBar<End extends MeteredCableEnd>(props: Props<End>) {
  const { rows, drums, disabled = false, loading = false, onSave } = props;
  const { total = rows.length } = props;
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const filled = rows.filter((row) => cableMarkerLength(row) !== null).length;
  const isComplete = rows.length > 0 && filled === total;
  // Only lists the cables with incomplete markers and those saved just now, since a closure can have hundreds.
  const [savedIds, setSavedIds] = useState<ReadonlySet<string>>(new Set());
  const shown = rows.filter(
    (row) => isMetered(row.ends) && (cableMarkerLength(row) === null || savedIds.has(row.id)),
  );

  function saveAndShow(save: CableLengthSave<End>) {
    setSavedIds((ids) => new Set([...ids, save.cable.id]));
    return onSave(save);
  }

  function describeState() {
    if (loading) return '…';
    if (rows.length === 0) return t('materials.muffeCableLength.noCablesShort');
    return t('materials.muffeCableLength.filledStatus', { filled, total });
  }

  return (
    <div data-testid="muffe-cable-length-bar">
      <button
        type="button"
        className="cable-length-bar"
        disabled={disabled}
        onClick={() => setIsOpen(true)}
        data-testid="muffe-checklist-cable-length-btn"
      >
        <Ruler size={22} aria-hidden />
        <span className="grow">{t('materials.muffeCableLength.button')}</span>
        <span
          className={`badge ${isComplete ? 'completed' : ''}`}
          data-testid="muffe-checklist-cable-length-status"
        >
          {describeState()}
        </span>
      </button>
      {total > rows.length && (
        <small>{t('projectImport.spliceMap.showingCount', { shown: rows.length, total })}</small>
      )}
      {shown.map(({ id, cableName, ends }) => (
        <div key={id} className="cable-meter">
          <CableFigures name={cableName} ends={ends} about={nameFarEnd(ends)} />
        </div>
      ))}
      {isOpen && (
        <CableLengthDialog
          rows={rows}
          drums={drums}
          disabled={disabled}
          onSave={saveAndShow}
          onClose={() => setIsOpen(false)}
        />
      )}
    </div>
  );
}
