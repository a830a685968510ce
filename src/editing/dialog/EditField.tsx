import type { ChangeEvent } from 'react';
import type { FieldChoice, FieldValues } from '../../core/contracts/editing.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { toOneLine } from '../../core/contracts/toOneLine.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { UnknownOption } from '../../core/ui/UnknownOption.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { NumberField } from '../forms/NumberField.tsx';
import { RemoteObjectPicker } from '../pickers/RemoteObjectPicker.tsx';
import { chooseEditInput, type EditInput, isRequired, readEditText } from './editFields.ts';
import { nameField } from './nameFieldValue.ts';

interface Props {
  readonly name: string;
  readonly value: unknown;
  /**
   * Receives null for most empty fields (`readEditText`), and 'invalid' for an unreadable number, which
   * `canSendFields` refuses.
   */
  readonly onChange: (value: unknown) => void;
  readonly kind: EntityKind;
  readonly choices?: readonly FieldChoice[] | undefined;
  readonly projectId?: string;
  readonly planId?: string | undefined;
  /**
   * All values of the form. They limit a search to the cassettes of the chosen EVS, or the positions of the chosen
   * cassette.
   */
  readonly values: FieldValues;
  /** Receives the name of the chosen object. */
  readonly onLabel?: (id: string, label: string) => void;
  /** Whether to mark a missing value as invalid. */
  readonly isChecked?: boolean;
  readonly isInvalid?: boolean;
}

/** Renders the input that fits a field of a record. */
export function EditField(props: Props) {
  const {
    name,
    value,
    onChange,
    kind,
    choices,
    projectId,
    planId,
    values,
    onLabel,
    isChecked = false,
    isInvalid = false,
  } = props;
  const input = chooseEditInput({
    name,
    value,
    kind,
    hasProject: projectId !== undefined,
    hasChoices: choices !== undefined,
  });
  const label = nameField(name);
  const text = formatText(value);
  const required = isRequired(name, kind);

  if (input.type === 'reference' && projectId !== undefined) {
    const parent = input.parentField && values[input.parentField];
    return (
      <RemoteObjectPicker
        projectId={projectId}
        kind={input.kind}
        title={label}
        value={text}
        isInvalid={isInvalid}
        onChange={onChange}
        {...(onLabel && { onLabel })}
        {...(input.isOfPlan && planId && { planId })}
        {...(input.role && { role: input.role })}
        {...(typeof parent === 'string' && { parentId: parent })}
      />
    );
  }
  if (input.type === 'number') {
    return (
      <NumberField
        label={label}
        value={value}
        limits={input.limits}
        clamps={name === 'ductCount'}
        required={required}
        isInvalid={isInvalid}
        onChange={onChange}
      />
    );
  }
  if (input.type === 'flag') {
    return (
      <label>
        <input type="checkbox" checked={value === true} onChange={({ target }) => onChange(target.checked)} />
        {label}
      </label>
    );
  }
  const attributes = {
    value: text,
    onChange: ({ target }: ChangeEvent<HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement>) =>
      onChange(readEditText(name, target.value)),
  };
  if (input.type === 'longText') {
    return (
      <label>
        {label}
        <TextArea {...attributes} maxLength={4000} />
      </label>
    );
  }
  if (input.type === 'text') {
    // The server fills in a record id for a missing name. The field then looks empty and isn't required.
    const isNamed = text === '' || cleanLabel(text, '') !== '';
    return (
      <label>
        {label}
        <input
          {...attributes}
          value={isNamed ? toOneLine(text) : ''}
          required={required && isNamed}
          aria-invalid={isInvalid || (isChecked && required && text.trim() === '')}
          maxLength={input.maxLength}
          autoComplete="off"
        />
      </label>
    );
  }
  return (
    <label>
      {label}
      <select {...attributes} aria-invalid={isInvalid}>
        <Options input={input} value={text} choices={choices} />
      </select>
    </label>
  );
}

interface OptionsProps {
  readonly input: EditInput;
  readonly value: string;
  readonly choices: Props['choices'];
}

function Options({ input, value, choices = [] }: OptionsProps) {
  const { t, tFirst } = useTexts();
  if (input.type !== 'choice') {
    return (
      <>
        <option value="">{t('reziz.choose')}</option>
        {choices.map(({ id, label }) => (
          <option key={id} value={id}>
            {label}
          </option>
        ))}
      </>
    );
  }
  return (
    <>
      {input.hasStandard && <option value="">{t('editing.standard')}</option>}
      {input.options.map((option) => (
        <option key={option} value={option}>
          {tFirst([`reziz.colors.${option}`, `editing.values.${option}`]) ?? option}
        </option>
      ))}
      <UnknownOption value={value} known={['', ...input.options]} />
    </>
  );
}

function formatText(value: unknown): string {
  return value === null || value === undefined ? '' : String(value);
}
