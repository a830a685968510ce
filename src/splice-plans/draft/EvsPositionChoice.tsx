import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { pageOf } from '../../core/contracts/fields.ts';
import { Evs } from '../../core/contracts/pops.ts';
import type { EvsDetail } from '../../core/contracts/splicePlans.ts';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { QueryState, type ShownQuery } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** The place of a splice in a POP. Each id is an empty string while it is unknown. */
export interface EvsPlace {
  readonly evsId: string;
  readonly cassetteId: string;
  readonly positionId: string;
}

interface Props {
  readonly projectId: string;
  readonly popId: string;
  /** The query for the chosen EVS. */
  readonly evs: ShownQuery & { readonly data: EvsDetail | undefined };
  readonly value: EvsPlace;
  readonly onChange: (place: Partial<EvsPlace>) => void;
}

/**
 * Lets the user choose the EVS, cassette and position for a splice. Positions that the plan already uses are
 * disabled.
 */
export function EvsPositionChoice({ projectId, popId, evs, value, onChange }: Props) {
  const { t } = useTexts();
  const { evsId, cassetteId, positionId } = value;
  const cassettes = evs.data?.cassettes ?? [];
  const positions = cassettes.find(({ id }) => id === cassetteId)?.positions ?? [];
  const unknown = <option value="">{t('pop.requiresClarification')}</option>;
  return (
    <>
      <EvsSelect
        projectId={projectId}
        popId={popId}
        value={evsId}
        onChange={(id) => onChange({ evsId: id, cassetteId: '', positionId: '' })}
      />
      <label>
        {t('pop.cassette')}
        <select
          value={cassetteId}
          disabled={evsId === ''}
          onChange={({ target }) => onChange({ cassetteId: target.value, positionId: '' })}
        >
          {unknown}
          {cassettes.map(({ id, number }) => (
            <option key={id} value={id}>
              {number}
            </option>
          ))}
        </select>
      </label>
      <label>
        {t('pop.position')}
        <select
          value={positionId}
          disabled={cassetteId === ''}
          onChange={({ target }) => onChange({ positionId: target.value })}
        >
          {unknown}
          {positions.map(({ id, code, rezizFrom, rezizTo, assignment }) => (
            <option key={id} value={id} disabled={assignment !== null}>
              {`${code} · ${t('pop.rezizRange', { from: rezizFrom, to: rezizTo })}`}
              {assignment && ` · ${t('pop.occupied')}`}
            </option>
          ))}
        </select>
      </label>
      {evs.error && <QueryState query={evs} />}
    </>
  );
}

const EvsPage = pageOf(Evs);

interface EvsSelectProps extends Pick<Props, 'projectId' | 'popId'> {
  readonly value: string;
  readonly onChange: (evsId: string) => void;
}

function EvsSelect({ projectId, popId, value, onChange }: EvsSelectProps) {
  const { t } = useTexts();
  const [search, setSearch] = useState('');
  const [page, setPage] = useState(1);
  const units = useQuery({
    ...readQuery(
      queryKeys.reziz('evsSelect', popId, search, page),
      withQuery(apiPath`/projects/${projectId}/pops/${popId}/evs`, { search, page }),
      EvsPage,
    ),
    placeholderData: keepPreviousData,
  });
  return (
    <PagedSelect
      label={t('pop.evs')}
      noneLabel={t('pop.requiresClarification')}
      query={units}
      page={page}
      onPage={setPage}
      search={{
        label: t('pop.findEvs'),
        value: search,
        onChange(text) {
          setSearch(text);
          setPage(1);
        },
      }}
      value={value}
      onChange={onChange}
      describe={({ number }) => `EVS ${number}`}
      isOptional
    />
  );
}
