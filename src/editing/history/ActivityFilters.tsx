import { ChevronDown, X } from 'lucide-react';
import { useId, useMemo, useState } from 'react';
import { ACTIVITY_CATEGORIES } from '../../core/contracts/history.ts';
import { isMarkOf } from '../../core/display/formatCableMark.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { toSearchText } from '../../core/display/toSearchText.ts';
import { useDebouncedText } from '../../core/ui/useDebouncedText.ts';
import { translateAll } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';

export const ACTIVITY_FILTERS = [
  'actorId',
  'action',
  'entityType',
  'entityId',
  'from',
  'to',
  'category',
] as const;
type FilterName = (typeof ACTIVITY_FILTERS)[number];

/** Ids, codes, and times in the user's time zone. Missing or empty if not filtered. */
export type ActivityFilter = Partial<Readonly<Record<FilterName, string>>>;

interface Props {
  readonly filter: ActivityFilter;
  /** Whether the log contains several objects, so that users can filter by object. */
  readonly hasObject: boolean;
  /** Names of people and objects, by id. */
  readonly names: ReadonlyMap<string, string>;
  readonly onChange: (filter: ActivityFilter) => void;
}

/** The filters of the log. Phones only show the category until the user opens the others. */
export function ActivityFilters({ filter, hasObject, names, onChange }: Props) {
  const { t, language } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const set = (name: FilterName) => (value: string) => onChange({ ...filter, [name]: value });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts change with the language
  const [actions, kinds] = useMemo(
    () => [
      new Map([...translateAll('auditActions'), ...translateAll('editing.actions')]),
      translateAll('editing.objects'),
    ],
    [language],
  );
  const field = (
    name: 'actorId' | 'action' | 'entityType' | 'entityId',
    known: ReadonlyMap<string, string>,
  ) => (
    <NamedField
      label={t(`stage322.historyFields.${name}`)}
      maxLength={name.endsWith('Id') ? 36 : 80}
      value={filter[name] ?? ''}
      names={known}
      onChange={set(name)}
    />
  );
  const isFiltered = ACTIVITY_FILTERS.some((name) => filter[name]);
  const called = [filter.actorId, filter.entityId].flatMap((id) => names.get(id ?? '') ?? []);

  return (
    <>
      <div className="heading activity-heading">
        <h2>{t('editing.history')}</h2>
        {isFiltered && (
          <button type="button" aria-label={t('remaining.reset')} onClick={() => onChange({})}>
            <X size={20} aria-hidden />
            {called.join(' · ') || t('remaining.resetShort')}
          </button>
        )}
      </div>
      <div className="activity-filters" data-open={isOpen}>
        <label>
          {t('stage322.category')}
          <select value={filter.category ?? ''} onChange={({ target }) => set('category')(target.value)}>
            <option value="">{t('stage322.all')}</option>
            {ACTIVITY_CATEGORIES.map((category) => (
              <option key={category} value={category}>
                {t(`stage322.categoryValues.${category}`)}
              </option>
            ))}
          </select>
        </label>
        <button
          type="button"
          className="v-mobile-only"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
        >
          {t('ui339.more')}
          <ChevronDown size={20} aria-hidden />
        </button>
        {field('actorId', names)}
        {field('action', actions)}
        {field('entityType', kinds)}
        {hasObject && field('entityId', names)}
        <TimeField
          label={t('stage322.historyFields.from')}
          value={filter.from ?? ''}
          onChange={set('from')}
        />
        <TimeField label={t('stage322.historyFields.to')} value={filter.to ?? ''} onChange={set('to')} />
      </div>
    </>
  );
}

interface FieldProps {
  readonly label: string;
  readonly value: string;
  readonly onChange: (value: string) => void;
}

interface NamedFieldProps extends FieldProps {
  readonly maxLength: number;
  readonly names: ReadonlyMap<string, string>;
}

/** Filters by an id or a code. Shows its name instead if that is known, and also accepts the name as input. */
function NamedField({ label, maxLength, value, names, onChange }: NamedFieldProps) {
  const listId = useId();
  const [text, setText] = useDebouncedText(names.get(value) ?? shortenUuid(value).primary, (typed) => {
    const wanted = toSearchText(typed).trim();
    const known = [...names].find(
      ([id, name]) => toSearchText(name).trim() === wanted || isMarkOf(wanted, id),
    );
    onChange(known?.[0] ?? typed.trim());
  });
  return (
    <label>
      {label}
      <input
        list={listId}
        maxLength={maxLength}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <datalist id={listId}>
        {[...new Set(names.values())].map((name) => (
          <option key={name} value={name} />
        ))}
      </datalist>
    </label>
  );
}

function TimeField({ label, value, onChange }: FieldProps) {
  const [text, setText] = useDebouncedText(value, onChange);
  return (
    <label>
      {label}
      <input
        type="datetime-local"
        max="9999-12-31T23:59"
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
    </label>
  );
}
