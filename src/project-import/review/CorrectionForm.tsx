import { COLOR_CODES } from '../../core/contracts/enumerations.ts';
import type { ReviewItem } from '../../core/contracts/projectImports.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingForm } from '../../core/ui/SavingForm.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { useEdits } from '../shared/useEdits.ts';
import type { Correction } from './corrections.ts';
import type { ReviewTools } from './SmartReviewStep.tsx';

interface Props {
  readonly item: ReviewItem;
  readonly correction: Correction;
  readonly tools: ReviewTools;
  readonly onClose: () => void;
}

/** Corrects one value of a finding. The input stays until it is saved or cancelled. */
export function CorrectionForm({ item, correction, tools, onClose }: Props) {
  const { t } = useTexts();
  const { fields, edit, forgetSent } = useEdits(`finding:${item.id}`, { value: correction.begin(item) });
  const action = correction.describe(item, fields.value);

  function submit() {
    if (!action || !tools.canSend) return;
    tools.send(action, () => {
      if (forgetSent()) onClose();
    });
  }

  return (
    <SavingForm
      isSaving={tools.isSending}
      onSubmit={submit}
      fields={
        <ValueField
          correction={correction}
          value={fields.value}
          isInvalid={action === undefined}
          onChange={(value) => edit({ value })}
        />
      }
    >
      <div className="actions">
        <RunButton
          type="submit"
          className="primary"
          isRunning={tools.isSending}
          disabled={!tools.canSend || !action}
        >
          {t('projectImport.smartReview.saveFix')}
        </RunButton>
        <button type="button" onClick={onClose} {...ariaDisabledWhile(tools.isSending)}>
          {t('cancel')}
        </button>
      </div>
    </SavingForm>
  );
}

interface FieldProps {
  readonly correction: Correction;
  readonly value: string;
  readonly isInvalid: boolean;
  readonly onChange: (value: string) => void;
}

const ranges = { evs: '1–200', bundles: '1–48', address: undefined } as const;

function ValueField({ correction: { field, label }, value, isInvalid, onChange }: FieldProps) {
  const { t } = useTexts();
  const name = t(`projectImport.smartReview.${label}`);
  if (field === 'color') {
    return (
      <label>
        {name}
        <select value={value} onChange={({ target }) => onChange(target.value)}>
          {COLOR_CODES.map((code) => (
            <option key={code} value={code}>
              {code} · {t(`reziz.colors.${code}`)}
            </option>
          ))}
        </select>
      </label>
    );
  }
  return (
    <TextField
      label={name}
      hint={ranges[field]}
      inputMode={field === 'address' ? 'text' : 'numeric'}
      autoComplete="off"
      aria-invalid={isInvalid}
      value={value}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}
