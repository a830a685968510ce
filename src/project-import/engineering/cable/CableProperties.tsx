import type { EngineeringCable } from '../../../core/contracts/engineeringWorkspace.ts';
import { COLOR_CODES } from '../../../core/contracts/enumerations.ts';
import { formatReading } from '../../../core/display/decimals.ts';
import { DecimalField } from '../../../core/ui/DecimalField.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { MICRODUCT_COLORS_DE } from '../../shared/microductColors.ts';
import { type CableForm, type MeasureName, measureLimits } from './cableForm.ts';

interface Props {
  readonly cable: EngineeringCable;
  readonly form: CableForm;
  readonly onEdit: (change: Partial<CableForm>) => void;
  /** For fields that the impact depends on. */
  readonly onEditChecked: (change: Partial<CableForm>) => void;
}

/** Fields for the properties of the cable and of its duct. */
export function CableProperties({ cable, form, onEdit, onEditChecked }: Props) {
  const { t, locale } = useTexts();
  const measureField = (name: MeasureName, label: string) => {
    const value = form[name];
    const stored = formatReading(cable[name], locale);
    return (
      <DecimalField
        label={label}
        limits={measureLimits[name]}
        stored={stored}
        value={typeof value === 'string' ? value : stored}
        onChange={(typed) => onEdit({ [name]: typed === stored ? cable[name] : typed })}
      />
    );
  };
  return (
    <div className="import-cable-properties">
      <ColorChoice
        label={t('projectImport.engineering.fields.microductColor')}
        value={form.microductColor}
        onChange={(microductColor) => onEditChecked({ microductColor })}
      />
      <ColorChoice
        label={t('projectImport.engineering.fields.cableColor')}
        value={form.cableColor}
        onChange={(cableColor) => onEditChecked({ cableColor })}
      />
      {measureField('microductCount', t('projectImport.engineering.fields.microductCount'))}
      {measureField('microductDiameterMm', t('projectImport.engineering.fields.microductDiameter'))}
      {measureField('designLengthMeters', t('projectImport.engineering.fields.lengthMeters'))}
    </div>
  );
}

interface ColorProps {
  readonly label: string;
  readonly value: string;
  readonly onChange: (name: string) => void;
}

function ColorChoice({ label, value, onChange }: ColorProps) {
  const { t } = useTexts();
  return (
    <label>
      {label}
      <select value={value} onChange={({ target }) => onChange(target.value)}>
        <option value="">—</option>
        {MICRODUCT_COLORS_DE.map((name, at) => {
          const code = COLOR_CODES[at];
          const known = code && t(`reziz.colors.${code}`);
          const isSame = !known || known.toLowerCase() === name;
          return (
            <option key={name} value={name}>
              {isSame ? name : `${known} · ${name}`}
            </option>
          );
        })}
      </select>
    </label>
  );
}
