import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useDebouncedText } from '../../core/ui/useDebouncedText.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { topologyStateLabel } from './topologyLabels.ts';
import { EVS_LIMITS, type TopologyList } from './useTopologyList.ts';

const STATES = ['EXACT', 'REVIEW', 'CONFLICT', 'UNRECOGNIZED', 'CONFIRMED', 'REJECTED'] as const;
const TEXTS = ['schacht', 'muffe', 'kvz', 'cable'] as const;

interface Props {
  readonly list: TopologyList;
  readonly isDisabled: boolean;
}

/** The filters for the list of objects and connections. */
export function TopologyFilters({ list, isDisabled }: Props) {
  const { t, tFirst } = useTexts();
  const { filter, filterBy } = list;
  const [evs, setEvs] = useDebouncedText(filter.evs, (typed) => filterBy({ evs: typed }));
  const set = [...TEXTS, 'evs' as const].filter((name) => filter[name] !== '');
  const isFiltered = Object.values(filter).some((value) => value !== '');
  const shown = [
    tFirst([`standardRecognition.problems.${filter.problem}`]),
    filter.status && topologyStateLabel(filter.status),
    ...set.map((name) => `${t(`topology.filters.${name}`)} ${filter[name]}`),
  ]
    .filter(Boolean)
    .join(' · ');
  return (
    <>
      <CollapsibleSection title={shown || t('search')}>
        <fieldset className="fields" disabled={isDisabled} aria-label={t('search')}>
          <label>
            {t('reference.status')}
            <select value={filter.status} onChange={({ target }) => filterBy({ status: target.value })}>
              <option value="">{t('stage322.all')}</option>
              {STATES.map((state) => (
                <option key={state} value={state}>
                  {topologyStateLabel(state)}
                </option>
              ))}
            </select>
          </label>
          {TEXTS.map((name) => (
            <FilterText
              key={name}
              label={t(`topology.filters.${name}`)}
              value={filter[name]}
              onChange={(value) => filterBy({ [name]: value })}
            />
          ))}
          <DecimalField label={t('topology.filters.evs')} value={evs} onChange={setEvs} limits={EVS_LIMITS} />
        </fieldset>
      </CollapsibleSection>
      {isFiltered && (
        <button type="button" className="clear" disabled={isDisabled} onClick={list.clear}>
          {t('topology.clearFilters')}
        </button>
      )}
    </>
  );
}

interface FilterTextProps {
  readonly label: string;
  readonly value: string;
  readonly onChange: (value: string) => void;
}

function FilterText({ label, value, onChange }: FilterTextProps) {
  const [text, setText] = useDebouncedText(value, onChange);
  return (
    <TextField
      label={label}
      type="search"
      maxLength={200}
      value={text}
      onChange={({ target }) => setText(target.value)}
    />
  );
}
