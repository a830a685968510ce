import { PROPOSAL_CATEGORIES } from '../../core/contracts/documentPlanning.ts';
import { SPLICE_PROPOSAL_STATES } from '../../core/contracts/editing.ts';
import { readDecimal } from '../../core/display/decimals.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useSettledText } from '../../core/ui/useSettledText.ts';
import { useTexts } from '../../translations/useTexts.ts';

const textFilters = ['schacht', 'muffe', 'kvz', 'cable'] as const;
const numberFilters = ['evs', 'hk', 'bd'] as const;
const limits = { min: 1, max: 100_000, places: 0 };

/** What the address says of them; a number that can't be read limits nothing. */
export function readFilters(parameters: URLSearchParams) {
  const texts = ['category', ...textFilters].map((name) => [name, parameters.get(name) || undefined]);
  const numbers = numberFilters.map((name) => {
    const number = readDecimal(parameters.get(name) ?? '', limits);
    return [name, typeof number === 'number' ? number : undefined];
  });
  return Object.fromEntries([...texts, ...numbers]);
}

/** Limit a list of proposals. */
export function ProposalFilters({ hasCategory }: { readonly hasCategory: boolean }) {
  const { t } = useTexts();
  const [category, setCategory] = useSearchParamState('category');
  const [state, setState] = useSearchParamState('state');
  return (
    <>
      <div className="list-filter">
        {hasCategory && (
          <select
            aria-label={t('projectAudit.reviewCategory')}
            value={category}
            onChange={({ target }) => setCategory(target.value)}
          >
            <option value="">
              {t('projectAudit.reviewCategory')}: {t('stage322.all')}
            </option>
            {PROPOSAL_CATEGORIES.map((value) => (
              <option key={value} value={value}>
                {t(`planning.status.${value}`)}
              </option>
            ))}
          </select>
        )}
        <select
          aria-label={t('reference.status')}
          value={state}
          onChange={({ target }) => setState(target.value)}
        >
          <option value="">
            {t('reference.status')}: {t('stage322.all')}
          </option>
          {SPLICE_PROPOSAL_STATES.map((value) => (
            <option key={value} value={value}>
              {value === 'OPEN' ? t('planning.open') : t(`planning.status.${value}`)}
            </option>
          ))}
        </select>
      </div>
      <CollapsibleSection title={t('projectAudit.filters')}>
        <div className="fields">
          {textFilters.map((name) => (
            <TextFilter key={name} name={name} />
          ))}
          {numberFilters.map((name) => (
            <NumberFilter key={name} name={name} />
          ))}
        </div>
      </CollapsibleSection>
    </>
  );
}

function TextFilter({ name }: { readonly name: (typeof textFilters)[number] }) {
  const { t } = useTexts();
  const [text, setText] = useSettledText(...useSearchParamState(name));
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
  const [typed, setTyped] = useSettledText(...useSearchParamState(name));
  return (
    <DecimalField
      label={t(`projectAudit.filterFields.${name}`)}
      limits={limits}
      value={typed}
      onChange={setTyped}
    />
  );
}
