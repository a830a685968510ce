/*
 * Renders the small form for a new EVS unit, with a required number and an optional panel. It
 * holds no state: the parent passes in the typed texts, receives each edit as a change to one
 * field, and already has the values when onAdd is called without arguments.
 */
import { DecimalField } from '../../../core/ui/DecimalField.tsx';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { evsNumberLimits, type NewEvs, panelLimits } from './evsForm.ts';

interface Props {
  readonly fields: NewEvs;
  /**
   * Blocks only the button; both fields stay editable.
   */
  readonly isDisabled: boolean;
  readonly onEdit: (change: Partial<NewEvs>) => void;
  readonly onAdd: () => void;
}

/** Adds an EVS unit to the POP. */
export function AddEvs({ fields, isDisabled, onEdit, onAdd }: Props) {
  const { t } = useTexts();
  return (
    <form
      className="import-add-evs"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        onAdd();
      }}
    >
      <DecimalField
        label={t('projectImport.engineering.fields.newEvsNumber')}
        limits={evsNumberLimits}
        value={fields.evsNumber}
        onChange={(evsNumber) => onEdit({ evsNumber })}
      />
      <DecimalField
        label={t('projectImport.engineering.fields.panelOptional')}
        limits={panelLimits}
        value={fields.panelNumber}
        onChange={(panelNumber) => onEdit({ panelNumber })}
      />
      <RunButton type="submit" disabled={isDisabled || fields.evsNumber.trim() === ''}>
        {t('projectImport.engineering.actions.addEvs')}
      </RunButton>
    </form>
  );
}
