import { type ReactNode, useState } from 'react';
import type { UserRef } from '../../core/contracts/fields.ts';
import { WorkObjectKind } from '../../core/contracts/work.ts';
import { nameObjectState } from '../../core/display/nameState.ts';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { FilterSign } from '../../core/ui/FilterSign.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { BoardFilters as Filters } from './useWorkBoard.ts';

interface Props {
  readonly filters: Filters;
  readonly states: readonly string[];
  readonly people: readonly UserRef[];
  readonly onChange: (filters: Filters) => void;
}

export function BoardFilters({ filters, states, people, onChange }: Props) {
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const { search = '', ...choices } = filters;
  const count = Object.keys(choices).length;

  function set(name: keyof Filters, value: string) {
    const { [name]: _former, ...others } = filters;
    onChange(value === '' ? others : { ...filters, [name]: value });
  }
  // The first option also names the filter, which saves a separate label.
  const choice = (name: keyof Filters, label: string, first: string, options: ReactNode) => (
    <select aria-label={label} value={filters[name] ?? ''} onChange={({ target }) => set(name, target.value)}>
      <option value="">
        {label}: {first}
      </option>
      {options}
    </select>
  );
  const all = t('stage322.all');

  return (
    <div className="board-filters">
      <DebouncedSearchField value={search} onChange={(text) => set('search', text)} />
      <button
        type="button"
        aria-label={[t('remaining.advanced'), count > 0 && count].filter(Boolean).join(' · ')}
        title={t('remaining.advanced')}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <FilterSign count={count} />
      </button>
      <div className={isOpen ? 'choices open' : 'choices'}>
        {choice(
          'kind',
          t('work.kind'),
          all,
          WorkObjectKind.options.map((kind) => <option key={kind}>{kind}</option>),
        )}
        {choice(
          'status',
          t('status'),
          all,
          states.map((state) => (
            <option key={state} value={state}>
              {nameObjectState(state)}
            </option>
          )),
        )}
        {choice(
          'assignee',
          t('work.assignee'),
          all,
          <>
            <option value="none">{t('work.unassigned')}</option>
            {people.map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
          </>,
        )}
        {choice(
          'sort',
          t('sort'),
          t('work.sort.label'),
          <>
            <option value="progress">{t('work.sort.progress')}</option>
            <option value="updated">{t('work.sort.updated')}</option>
          </>,
        )}
        <label className="check">
          <input
            type="checkbox"
            checked={filters.remaining === 'true'}
            onChange={({ target }) => set('remaining', target.checked ? 'true' : '')}
          />
          {t('work.remaining')}
        </label>
      </div>
    </div>
  );
}
