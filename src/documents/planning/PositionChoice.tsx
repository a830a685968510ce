import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { EvsOccupancyPage, type ListedProposal } from '../../core/contracts/documentPlanning.ts';
import { readDecimal } from '../../core/display/decimals.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useDebouncedText } from '../../core/ui/useDebouncedText.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { canTake } from './canTake.ts';

interface Place {
  readonly evsId: string;
  readonly cassetteId: string;
  readonly positionId: string;
}

interface Props {
  readonly projectId: string;
  readonly proposal: ListedProposal;
  readonly value: Place;
  readonly onChange: (place: Partial<Place>) => void;
}

const limits = { min: 1, max: 100_000, places: 0 };
const nowhere: Place = { evsId: '', cassetteId: '', positionId: '' };

/** Chooses the EVS position that a tube is spliced onto. No position is preselected. */
export function PositionChoice({ projectId, proposal, value, onChange }: Props) {
  const { t } = useTexts();
  const [wanted, setWanted] = useState(String(proposal.evsNumber ?? ''));
  const [typed, setTyped] = useDebouncedText(wanted, (text) => {
    setWanted(text);
    // The user may have chosen from the previous results in the meantime.
    onChange(nowhere);
  });
  const number = readDecimal(wanted, limits);
  const popId = proposal.plan.pop?.id ?? '';
  const path = withQuery(apiPath`/projects/${projectId}/planning/evs`, { popId, search: number ?? '' });
  const query = useQuery({
    ...readQuery(queryKeys.splicePlanning(projectId, path), path, EvsOccupancyPage),
    placeholderData: keepPreviousData,
    enabled: number !== 'invalid',
  });
  const units = query.data?.items.filter((evs) => evs.popId === popId) ?? [];
  const chosen = units.find(({ id }) => id === value.evsId);
  return (
    <>
      <p className="soft">{t('planning.positionHint')}</p>
      <DecimalField
        label={t('planning.findEvs')}
        limits={limits}
        value={typed}
        onChange={(text) => {
          setTyped(text);
          onChange(nowhere);
        }}
      />
      <label>
        EVS
        <select
          required
          value={value.evsId}
          disabled={query.isPlaceholderData}
          onChange={({ target }) => onChange({ ...nowhere, evsId: target.value })}
        >
          <option value="">{t('topology.choose')}</option>
          {units.map(({ id, number: evsNumber, occupancyConfirmedAt }) => (
            <option key={id} value={id}>
              {evsNumber} ·{' '}
              {t(occupancyConfirmedAt ? 'planning.occupancyKnown' : 'planning.occupancyUnknown')}
            </option>
          ))}
        </select>
      </label>
      <QueryState query={query} />
      <label>
        {t('planning.position')}
        <select
          required
          value={value.positionId}
          disabled={!chosen}
          onChange={({ target }) => {
            const position = chosen?.positions.find(({ id }) => id === target.value);
            onChange({ positionId: position?.id ?? '', cassetteId: position?.cassetteId ?? '' });
          }}
        >
          <option value="">{t('topology.choose')}</option>
          {chosen?.positions.map((position) => (
            <option key={position.id} value={position.id} disabled={!canTake(position, chosen, proposal.id)}>
              {position.cassetteNumber}/{position.code} · {t('planning.evsFibers')}{' '}
              {position.rezizRange.join('–')} · {t('planning.cassetteFibers')}{' '}
              {position.cassetteRezizRange.join('–')} · {t(`planning.positionStates.${position.state}`)}
            </option>
          ))}
        </select>
      </label>
    </>
  );
}
