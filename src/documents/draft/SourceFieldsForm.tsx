import type { FieldValues } from '../../core/contracts/editing.ts';
import type { ImportEntryKind } from '../../core/contracts/enumerations.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { NumberField } from '../../editing/forms/NumberField.tsx';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import {
  changeField,
  chooseEntryInput,
  listEntryFields,
  nameEntryChoice,
  nameEntryField,
} from './entryFields.ts';

interface Props {
  readonly projectId: string;
  readonly kind: ImportEntryKind;
  readonly fields: FieldValues;
  /** Receives the fields without empty ones. Values can be invalid, which `canSendEntry` checks. */
  readonly onChange: (fields: FieldValues) => void;
}

/** The inputs for all fields of a proposed object. They belong in the ".fields" element of a form. */
export function SourceFieldsForm({ projectId, kind, fields, onChange }: Props) {
  return listEntryFields(kind).map((name) => (
    <SourceField
      // The key contains the kind, so that malformed input for one kind doesn't appear in the next.
      key={`${kind}/${name}`}
      projectId={projectId}
      kind={kind}
      name={name}
      fields={fields}
      onChange={(value) => onChange(changeField(kind, fields, name, value))}
    />
  ));
}

interface FieldProps extends Omit<Props, 'onChange'> {
  readonly name: string;
  readonly onChange: (value: unknown) => void;
}

function SourceField({ projectId, kind, name, fields, onChange }: FieldProps) {
  const { t } = useTexts();
  const input = chooseEntryInput(kind, name, fields);
  const label = nameEntryField(name);
  const value = fields[name];
  const text = value == null ? '' : String(value);
  switch (input?.type) {
    case undefined:
      return null;
    case 'reference':
      return (
        <RemoteObjectPicker
          projectId={projectId}
          kind={input.kind}
          title={label}
          value={text}
          onChange={onChange}
          {...(typeof input.parentId === 'string' && { parentId: input.parentId })}
        />
      );
    case 'number':
      return <NumberField label={label} value={value} limits={input.limits} onChange={onChange} />;
    case 'choice':
      return (
        <label>
          {label}
          <select value={text} onChange={({ target }) => onChange(target.value)}>
            <option value="">{t('notSpecified')}</option>
            {input.options.map((option) => (
              <option key={option} value={option}>
                {nameEntryChoice(name, option) ?? option}
              </option>
            ))}
          </select>
        </label>
      );
    case 'longText':
      return (
        <label>
          {label}
          <TextArea
            value={text}
            rows={2}
            maxLength={4000}
            onChange={({ target }) => onChange(target.value)}
          />
        </label>
      );
    case 'text':
      return (
        <TextField
          label={label}
          value={text}
          maxLength={input.maxLength}
          autoComplete="off"
          onChange={({ target }) => onChange(target.value)}
        />
      );
  }
}
