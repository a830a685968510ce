/*
 * Shows what a new splice plan revision does to the splices of the old one and lets the user carry
 * the completed, unchanged ones over. It holds no state: the tick and the reason live with the
 * caller, come in as props and go back through the two callbacks.
 */
import type { PlanValidation } from '../core/contracts/splicePlans.ts';
import { TextArea } from '../core/ui/TextArea.tsx';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly comparison: PlanValidation['comparison'];
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
  /**
   * Its field is shown only while `checked` is true. Unticking hides the field but leaves the text
   * with the caller.
   */
  readonly reason: string;
  readonly onReason: (reason: string) => void;
}

/** Asks whether completed splices that the new revision doesn't change stay completed. */
export function CarryOverConfirm({ comparison, checked, onChange, reason, onReason }: Props) {
  const { t } = useTexts();
  // Without an earlier plan there is nothing to carry over, so the whole fieldset is left out.
  if (!comparison?.oldPlanId) return null;
  // `unchangedCompleted` is kept out of the summary and stands beside the checkbox, which it
  // disables at 0.
  const { unchanged, changed, removed, added, unchangedCompleted } = comparison;
  return (
    <fieldset className="stack">
      <legend>{t('stage322.carry')}</legend>
      <p>{t('stage322.carrySummary', { unchanged, changed, removed, added })}</p>
      <p className="work-warning">{t('stage322.carryWarning')}</p>
      <label>
        <input
          type="checkbox"
          checked={checked}
          disabled={unchangedCompleted === 0}
          onChange={({ target }) => onChange(target.checked)}
        />
        {t('stage322.carry')} · {unchangedCompleted}
      </label>
      {checked && (
        <label>
          {t('editing.reason')}
          <TextArea
            required
            minLength={3}
            maxLength={4000}
            value={reason}
            onChange={({ target }) => onReason(target.value)}
          />
        </label>
      )}
    </fieldset>
  );
}
