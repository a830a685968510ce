import { memo, useState } from 'react';
import { COLOR_CODES } from '../../core/contracts/enumerations.ts';
import type { ApplicationChoice, ApplicationKind } from '../../core/contracts/importApplication.ts';
import type { SearchedKind } from '../../core/contracts/objectSearch.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { nameChoice, nameKind } from './describeValues.ts';
import { readExisting, referToExisting } from './objectReference.ts';

interface Props {
  readonly name: string;
  readonly label: string;
  readonly projectId: string;
  /** The text as typed, or a reference to an object. Empty if there is no value. */
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly isInvalid: boolean;
  readonly required: boolean;
  /** Undefined if the field doesn't contain a number. */
  readonly limits: DecimalLimits | undefined;
  /** Kinds of objects that the field can refer to. Undefined if the field isn't a reference. */
  readonly allowedKinds: readonly ApplicationKind[] | undefined;
  /** The planned objects of this import. */
  readonly choices: readonly ApplicationChoice[];
  /** Reports the name of the chosen existing object. */
  readonly onLabel: (reference: string, label: string) => void;
}

/** The input for one field of an item. */
export function ImportFieldInput(props: Props) {
  const { name, label, value, onChange, isInvalid, required, limits, allowedKinds } = props;
  const { t } = useTexts();
  if (allowedKinds) return <ReferenceField {...props} allowedKinds={allowedKinds} />;
  if (limits) {
    return (
      <DecimalField
        label={label}
        value={value}
        onChange={onChange}
        limits={limits}
        clamps={name === 'ductCount'}
        isInvalid={isInvalid}
      />
    );
  }
  if (name === 'color') {
    return (
      <label>
        {label}
        <select
          value={value}
          required={required}
          aria-invalid={isInvalid}
          onChange={({ target }) => onChange(target.value)}
        >
          <option value="">{t('topology.choose')}</option>
          {COLOR_CODES.map((code) => (
            <option key={code} value={code}>
              {t(`reziz.colors.${code}`)}
            </option>
          ))}
        </select>
      </label>
    );
  }
  return (
    <TextField
      label={label}
      value={value}
      autoComplete="off"
      aria-invalid={isInvalid}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}

type ReferenceSource = 'PLANNED' | 'EXISTING';

/** Chooses a planned object of the same import or an existing object of the project. */
function ReferenceField(props: Props & { readonly allowedKinds: readonly ApplicationKind[] }) {
  const { label, projectId, value, onChange, isInvalid, required, allowedKinds, choices, onLabel } = props;
  const { t } = useTexts();
  const chosen = readExisting(value);
  const [lastSource, setSource] = useState<ReferenceSource>(chosen ? 'EXISTING' : 'PLANNED');
  const [lastKind, setKind] = useState<SearchedKind>(chosen?.kind ?? allowedKinds[0] ?? 'Schacht');
  // The value takes precedence over the buttons, since reloading the form can replace it.
  const source = value === '' ? lastSource : chosen ? 'EXISTING' : 'PLANNED';
  const kind = chosen?.kind ?? lastKind;

  return (
    <fieldset className="reference-field">
      <legend>{label}</legend>
      <ChoiceButtons<ReferenceSource>
        label={label}
        items={[
          { value: 'PLANNED', label: t('importApplication.plannedReference') },
          { value: 'EXISTING', label: t('importApplication.existingReference') },
        ]}
        value={source}
        onChange={(next) => {
          setSource(next);
          if (next !== source) onChange('');
        }}
      />
      {source === 'PLANNED' && (
        <select
          aria-label={label}
          value={value}
          required={required}
          aria-invalid={isInvalid}
          onChange={({ target }) => onChange(target.value)}
        >
          <option value="">{t('topology.choose')}</option>
          {/* The server doesn't list objects that are skipped, but the field still refers to them. */}
          {value !== '' && choices.every(({ key }) => key !== value) && (
            <option value={value}>{t('topology.currentSelection')}</option>
          )}
          <PlannedOptions choices={choices} kinds={allowedKinds} />
        </select>
      )}
      {source === 'EXISTING' && allowedKinds.length > 1 && (
        <label>
          {t('topology.ownerType')}
          <select
            value={kind}
            onChange={({ target }) => {
              setKind(allowedKinds.find((allowed) => allowed === target.value) ?? kind);
              onChange('');
            }}
          >
            {allowedKinds.map((allowed) => (
              <option key={allowed} value={allowed}>
                {nameKind(allowed)}
              </option>
            ))}
          </select>
        </label>
      )}
      {source === 'EXISTING' && (
        <RemoteObjectPicker
          projectId={projectId}
          kind={kind}
          title={label}
          value={chosen?.id ?? ''}
          onChange={(id) => {
            setSource('EXISTING');
            setKind(kind);
            onChange(id ? referToExisting({ kind, id }) : '');
          }}
          onLabel={(id, name) => onLabel(referToExisting({ kind, id }), name)}
          required={required}
        />
      )}
    </fieldset>
  );
}

interface PlannedProps {
  readonly choices: readonly ApplicationChoice[];
  readonly kinds: readonly ApplicationKind[];
}

/** Memoized, since an import can have thousands of objects, too many to render again with every keystroke. */
const PlannedOptions = memo(function PlannedOptions({ choices, kinds }: PlannedProps) {
  useTexts();
  return choices
    .filter(({ kind }) => kinds.includes(kind))
    .map((choice) => (
      <option key={choice.key} value={choice.key}>
        {nameChoice(choice, choices)}
      </option>
    ));
});
