import { useState } from 'react';
import { useSearchParams } from 'react-router';
import { PROPOSAL_CATEGORIES } from '../../core/contracts/documentPlanning.ts';
import { SPLICE_PROPOSAL_STATES } from '../../core/contracts/editing.ts';
import { readDecimal } from '../../core/display/decimals.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useDebouncedText } from '../../core/ui/useDebouncedText.ts';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useTexts } from '../../translations/useTexts.ts';

const textFilters = ['schacht', 'muffe', 'kvz', 'cable'] as const;
const numberFilters = ['evs', 'hk', 'bd'] as const;
const limits = { min: 1, max: 100_000, places: 0 };

/** Reads the filters from the address. Malformed numbers are ignored. */
export function readFilters(parameters: URLSearchParams) {
  const texts = ['category', ...textFilters].map((name) => [name, parameters.get(name) || undefined]);
  const numbers = numberFilters.map((name) => {
    const number = readDecimal(parameters.get(name) ?? '', limits);
    return [name, typeof number === 'number' ? number : undefined];
  });
  return Object.fromEntries([...texts, ...numbers]);
}

/** Filters for a list of proposals. The list of conflicts only shows open ones by default. */
export function ProposalFilters({ isAboutConflicts }: { readonly isAboutConflicts: boolean }) {
  const { t } = useTexts();
  const [parameters] = useSearchParams();
  const [category, setCategory] = useSearchParamState('category');
  const [state, setState] = useSearchParamState('state');
  const [isOpen] = useState(() => state !== '' || Object.values(readFilters(parameters)).some(Boolean));
  return (
    <CollapsibleSection title={t('projectAudit.filters')} open={isOpen}>
      <div className="planning-fields">
        {!isAboutConflicts && (
          <label>
            {t('projectAudit.reviewCategory')}
            <select value={category} onChange={({ target }) => setCategory(target.value)}>
              <option value="">{t('stage322.all')}</option>
              {PROPOSAL_CATEGORIES.map((value) => (
                <option key={value} value={value}>
                  {t(`planning.status.${value}`)}
                </option>
              ))}
            </select>
          </label>
        )}
        <label>
          {t('reference.status')}
          <select
            value={isAboutConflicts ? state || 'OPEN' : state}
            onChange={({ target }) => setState(target.value)}
          >
            {!isAboutConflicts && <option value="">{t('stage322.all')}</option>}
            {SPLICE_PROPOSAL_STATES.map((value) => (
              <option key={value} value={value}>
                {value === 'OPEN' ? t('planning.open') : t(`planning.status.${value}`)}
              </option>
            ))}
          </select>
        </label>
        {textFilters.map((name) => (
          <TextFilter key={name} name={name} />
        ))}
        {numberFilters.map((name) => (
          <NumberFilter key={name} name={name} />
        ))}
      </div>
    </CollapsibleSection>
  );
}

function TextFilter({ name }: { readonly name: (typeof textFilters)[number] }) {
  const { t } = useTexts();
  const [text, setText] = useDebouncedText(...useSearchParamState(name));
  return (
    <TextField
      label={t(`projectAudit.filterFields.${name}`)}
      maxLength={200}
      value={text}
      onChange={({ target }) => setText(target.value)}
    />
  );
}

function NumberFilter({ name }: { readonly name: (typeof numberFilters)[number] }) {
  const { t } = useTexts();
  const [typed, setTyped] = useDebouncedText(...useSearchParamState(name));
  return (
    <DecimalField
      label={t(`projectAudit.filterFields.${name}`)}
      limits={limits}
      value={typed}
      onChange={setTyped}
    />
  );
}
