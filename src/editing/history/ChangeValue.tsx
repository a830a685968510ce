import { formatReading } from '../../core/display/decimals.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameChangedField, nameChangedValue } from './nameChange.ts';
import './history.css';

interface Props {
  readonly value: unknown;
  /** Name of the field that contains the value; empty at the top level. */
  readonly field?: string;
}

/**
 * Shows any value of a history entry in readable form: codes by their texts, and records by their members without
 * ids.
 */
export function ChangeValue({ value, field = '' }: Props) {
  const { t, locale } = useTexts();
  if (value === null) return t('notSpecified');
  if (typeof value === 'boolean') return t(value ? 'yes' : 'no');
  if (typeof value === 'number') return formatReading(value, locale);
  if (typeof value === 'string') return nameChangedValue(value, field);
  if (typeof value !== 'object') return null;
  // A change can concern hundreds of tubes. Only their number is shown, since nobody reads the ids.
  if (Array.isArray(value) && value.length > 0 && value.every(isRecordId)) return value.length;
  const members = Object.entries(value).filter(([name]) => !name.endsWith('Id'));
  return (
    <dl className="change-values">
      {members.map(([name, member]) => (
        <div key={name}>
          <dt>{Array.isArray(value) ? Number(name) + 1 : (nameChangedField(name) ?? t('changeDetails'))}</dt>
          <dd>
            <ChangeValue value={member} field={name} />
          </dd>
        </div>
      ))}
    </dl>
  );
}

function isRecordId(value: unknown): boolean {
  return typeof value === 'string' && shortenUuid(value).isShortened;
}
