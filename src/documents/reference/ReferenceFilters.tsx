import {
  QUALITY_KINDS,
  REFERENCE_ISSUE_CODES,
  REFERENCE_OBJECT_TYPES,
  REFERENCE_STATES,
  type ReferenceList,
} from '../../core/contracts/referenceData.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ReferenceFilter } from './referenceQueries.ts';

interface Props {
  readonly list: ReferenceList | 'quality';
  readonly pageCount: number;
  readonly filter: ReferenceFilter;
  readonly isDisabled: boolean;
  readonly onChange: (filter: ReferenceFilter) => void;
}

export function ReferenceFilters({ list, pageCount, filter, isDisabled, onChange }: Props) {
  const { t } = useTexts();
  const pages = Array.from({ length: pageCount }, (_, index) => String(index + 1));
  const states = list === 'quality' ? QUALITY_KINDS : REFERENCE_STATES[list];
  const choices: readonly (readonly [
    keyof ReferenceFilter,
    string,
    readonly (readonly [string, string])[],
  ])[] = [
    [
      'objectType',
      t('reference.objectType'),
      REFERENCE_OBJECT_TYPES.map((type) => [type, t(`reference.types.${type}`)]),
    ],
    ['pageNumber', t('reference.page'), pages.map((page) => [page, page])],
    ['status', t('reference.status'), states.map((state) => [state, t(`reference.states.${state}`)])],
    [
      'code',
      t('reference.errorCode'),
      REFERENCE_ISSUE_CODES.map((code) => [code, t(`reference.codes.${code}`)]),
    ],
  ];
  return (
    <fieldset className="reference-filters" disabled={isDisabled}>
      {choices
        .filter(([name]) => name !== 'code' || list === 'issues')
        .map(([name, label, options]) => (
          <label key={name}>
            {label}
            <select
              value={filter[name]}
              onChange={({ target }) => onChange({ ...filter, [name]: target.value })}
            >
              <option value="">{t('stage322.all')}</option>
              {options.map(([value, text]) => (
                <option key={value} value={value}>
                  {text}
                </option>
              ))}
            </select>
          </label>
        ))}
    </fieldset>
  );
}
