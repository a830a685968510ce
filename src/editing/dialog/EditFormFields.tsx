import type { Explanation } from '../../core/contracts/Explanation.ts';
import type { FieldChoice, FieldValues, ObjectEditInfo } from '../../core/contracts/editing.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ExtraMarkings } from '../cables/ExtraMarkings.tsx';
import { EditField } from './EditField.tsx';
import {
  asksForReason,
  changeValue,
  chooseOutcome,
  type EditForm,
  hasReason,
  listAddedDucts,
  listFields,
  listSteps,
  markDuct,
  offeredOutcomes,
  outcomeTexts,
} from './editForm.ts';
import type { EditedObject } from './editObject.ts';
import { nameField } from './nameFieldValue.ts';

interface Props {
  readonly object: EditedObject;
  readonly info: ObjectEditInfo | undefined;
  readonly form: EditForm;
  readonly isBusy: boolean;
  /** What prevented the form from being sent. The fields concerned are marked as invalid. */
  readonly problems: readonly Explanation[];
  readonly onChange: (form: EditForm) => void;
  readonly onLabel: (id: string, label: string) => void;
}

/** The fields for correcting an object or reporting an error in it. */
export function EditFormFields({ object, info, form, isBusy, problems, onChange, onLabel }: Props) {
  const { t } = useTexts();
  const isChecked = problems.length > 0;
  const { projectId, kind, id } = object;
  const { values, mode } = form;
  const planId = kind === 'SplicePlan' ? id : (info?.row.planId ?? undefined);
  return (
    <fieldset className="edit-form" inert={isBusy} tabIndex={-1} ref={takeLostFocus}>
      {listSteps(values).map((step) => (
        <h3 key={step}>{nameField(step)}</h3>
      ))}
      <fieldset className="fields" disabled={values.delete === true}>
        {listFields(values).map((name) => (
          <EditField
            key={name}
            name={name}
            value={values[name]}
            kind={kind}
            choices={offeredChoices(name, info?.choices[name], values)}
            projectId={projectId}
            planId={planId}
            values={values}
            isChecked={isChecked}
            isInvalid={problems.some(({ fields }) => fields?.includes(name))}
            onChange={(value) => onChange(changeValue(form, name, value))}
            onLabel={onLabel}
          />
        ))}
        <ExtraMarkings
          markings={listAddedDucts(form)}
          nameDuct={(number) => t('editing.extraDuct', { number })}
          isChecked={isChecked}
          onChange={(marking) => onChange(markDuct(form, marking))}
        />
      </fieldset>
      {offeredOutcomes(form).map((outcome) => (
        <label key={outcome}>
          <input
            type="checkbox"
            checked={values[outcome] === true}
            onChange={({ target }) => onChange(chooseOutcome(form, outcome, target.checked))}
          />
          {t(outcomeTexts[outcome])}
        </label>
      ))}
      {mode !== 'report' && (
        <label>
          <input
            type="checkbox"
            checked={form.isSourceCorrection}
            onChange={({ target }) => onChange({ ...form, isSourceCorrection: target.checked })}
          />
          {t('editing.sourceCorrection')}
        </label>
      )}
      {asksForReason(form) && (
        <label>
          {t('editing.reason')}
          <TextArea
            value={form.reason}
            rows={2}
            required
            minLength={3}
            maxLength={4000}
            aria-invalid={isChecked && !hasReason(form)}
            onChange={({ target }) => onChange({ ...form, reason: target.value })}
          />
        </label>
      )}
    </fieldset>
  );
}

/** Only offers the cassettes of the chosen EVS, and the positions of the chosen cassette. */
function offeredChoices(name: string, choices: readonly FieldChoice[] | undefined, values: FieldValues) {
  const parent = name === 'cassetteId' ? values.evsId : values.cassetteId;
  return choices?.filter(({ parentId }) => parentId === undefined || parentId === parent);
}
