import { ListTodo, type LucideIcon, SlidersHorizontal, X } from 'lucide-react';
import { type ReactNode, type ToggleEvent, useState } from 'react';
import { ConstructionStatus } from '../../core/contracts/enumerations.ts';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { nameObjectState } from '../../core/display/nameState.ts';
import { FilterSign } from '../../core/ui/FilterSign.tsx';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { useListFilters } from '../../core/ui/useListFilters.ts';
import { REMAINING_WORK_CATEGORIES } from '../../offline/work/remainingWork.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { LISTED_STATES, readCategories } from './readListFilter.ts';

const sortKeys = ['status', 'progress', 'address', 'updatedAt'] as const;
const advanced = ['status', 'montageStatus', 'sort', 'order'] as const;
const filterNames = ['search', 'rw', 'match', 'attention', ...advanced] as const;

/** Search, filters and sorting for a list of remaining work. All settings are stored in the URL. */
export function RemainingFilters({ kind }: { readonly kind: WorkObjectKind }) {
  const { t } = useTexts();
  const [filters, setFilters] = useListFilters(filterNames);
  const [isOpen, setIsOpen] = useState(false);
  const chosen = readCategories(filters.rw, kind);
  const advancedCount = advanced.filter((name) => filters[name]).length;

  function change(changed: typeof filters) {
    setFilters({ ...filters, ...changed });
  }

  function toggleCategory(category: string, isWanted: boolean) {
    const others = chosen.filter((other) => other !== category);
    change({ rw: (isWanted ? [...others, category] : others).join(',') });
  }

  function noteOpen({ currentTarget }: ToggleEvent<HTMLElement>) {
    setIsOpen(currentTarget.parentElement?.querySelector(':scope > [open]') != null);
  }

  return (
    <div className="remaining-filters">
      <SearchField value={filters.search ?? ''} onChange={(search) => change({ search })} />
      <div className={isOpen ? 'chips open' : 'chips'}>
        <details className="panel fold" onToggle={noteOpen}>
          <Summary icon={ListTodo} count={chosen.length}>
            {t('remaining.filter')}
            {chosen.length > 0 && ` · ${t('remaining.selectedCount', { count: chosen.length })}`}
          </Summary>
          <div className="categories">
            {REMAINING_WORK_CATEGORIES[kind].map((category) => (
              <label key={category}>
                <input
                  type="checkbox"
                  checked={chosen.includes(category)}
                  onChange={({ target }) => toggleCategory(category, target.checked)}
                />
                {t(`remaining.categories.${category}`)}
              </label>
            ))}
          </div>
          <Choice label={t('remaining.match')} value={filters.match} onChange={(match) => change({ match })}>
            <option value="">{t('remaining.any')}</option>
            <option value="all">{t('remaining.all')}</option>
          </Choice>
        </details>
        <label>
          <input
            type="checkbox"
            checked={filters.attention === 'true'}
            onChange={({ target }) => change({ attention: target.checked ? 'true' : '' })}
          />
          {t('remaining.attention')}
        </label>
        <details className="panel fold" onToggle={noteOpen}>
          <Summary icon={SlidersHorizontal} count={advancedCount}>
            {t('remaining.advanced')}
            {advancedCount > 0 && ` · ${advancedCount}`}
          </Summary>
          <div className="selects">
            <Choice label={t('status')} value={filters.status} onChange={(status) => change({ status })}>
              <StateOptions states={LISTED_STATES} />
            </Choice>
            {kind !== 'Pop' && (
              <Choice
                label={t('remaining.installationStatus')}
                value={filters.montageStatus}
                onChange={(montageStatus) => change({ montageStatus })}
              >
                <StateOptions states={ConstructionStatus.options} />
              </Choice>
            )}
            <Choice label={t('sort')} value={filters.sort} onChange={(sort) => change({ sort })}>
              <option value="">{t('remaining.sort.label')}</option>
              {sortKeys.map((key) => (
                <option key={key} value={key}>
                  {t(`remaining.sort.${key}`)}
                </option>
              ))}
            </Choice>
            <Choice label={t('order')} value={filters.order} onChange={(order) => change({ order })}>
              <option value="">{t('ascending')}</option>
              <option value="desc">{t('descending')}</option>
            </Choice>
          </div>
        </details>
        <button type="button" aria-label={t('remaining.reset')} onClick={() => setFilters({})}>
          <X size={20} aria-hidden />
          <span className="words">{t('remaining.resetShort')}</span>
        </button>
      </div>
    </div>
  );
}

interface SummaryProps {
  readonly icon: LucideIcon;
  /** The number of settings chosen in the section. */
  readonly count: number;
  readonly children: ReactNode;
}

/** On a phone, only the icon has space until the section is unfolded. */
function Summary({ icon, count, children }: SummaryProps) {
  return (
    <summary>
      <FilterSign icon={icon} count={count} />
      <span className="words">{children}</span>
    </summary>
  );
}

interface ChoiceProps {
  readonly label: string;
  /** Missing for the first option, which is the default. */
  readonly value: string | undefined;
  readonly onChange: (value: string) => void;
  readonly children: ReactNode;
}

function Choice({ label, value = '', onChange, children }: ChoiceProps) {
  return (
    <label>
      {label}
      <select value={value} onChange={({ target }) => onChange(target.value)}>
        {children}
      </select>
    </label>
  );
}

interface StateOptionsProps {
  readonly states: readonly string[];
}

function StateOptions({ states }: StateOptionsProps) {
  const { t } = useTexts();
  return (
    <>
      <option value="">{t('allStatuses')}</option>
      {states.map((status) => (
        <option key={status} value={status}>
          {nameObjectState(status)}
        </option>
      ))}
    </>
  );
}
