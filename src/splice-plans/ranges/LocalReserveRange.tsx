import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { PrepareSearch } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import type { ReserveInput } from '../../core/contracts/splicePlans.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { planKinds } from '../planKinds.ts';
import { allPlanTubesQuery } from '../planTubes.ts';
import { chooseReserves } from './chooseReserves.ts';
import { RangeField } from './RangeField.tsx';
import { type RangePreview, RangeTool } from './RangeTool.tsx';

interface Props {
  readonly projectId: string;
  readonly planId: string;
  readonly connectionId: string;
  /** Of the plan. */
  readonly version: Version;
  readonly pop: boolean;
}

/** Reserves a whole range of one cable's free tubes at once. */
export function LocalReserveRange(props: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('manualPlanning.reserveRange')} onDemand>
      <p className="soft">{t('manualPlanning.reserveLocal')}</p>
      <ReserveForm {...props} />
    </CollapsibleSection>
  );
}

function ReserveForm({ projectId, planId, connectionId, version, pop }: Props) {
  const { t } = useTexts();
  const kind = pop ? 'Pop' : 'Muffe';
  const [input, setInput] = useState({ range: '' });
  const write = useRezizMutation();
  const tubesQuery = allPlanTubesQuery({ kind, projectId, planId, connectionId }, version);
  const tubes = useQuery({ ...tubesQuery, placeholderData: keepPreviousData });
  if (!tubes.data) return <QueryState query={tubes} />;
  const { data } = tubes;

  function check(): RangePreview {
    const reserves = chooseReserves(data, input.range);
    const tubeIds = reserves.map(({ id }) => id);
    const search: PrepareSearch = async (cache) => async () => {
      const now = await cache.fetchQuery({ ...tubesQuery, staleTime: 0, retry: false });
      const reservedIds = now.filter(({ allocation }) => allocation === 'RESERVE').map(({ id }) => id);
      return tubeIds.every((id) => reservedIds.includes(id)) ? now : undefined;
    };
    return {
      lines: reserves.map(({ number }) => `Bd / HK-Bd ${number} → ${t('manualPlanning.states.RESERVE')}`),
      write: (newestVersion) => {
        const path = joinPaths(planKinds[kind].planPath(projectId, planId), apiPath`/reserves`);
        const reserves = { version: newestVersion, tubeIds, note: null };
        return serverWrite<ReserveInput>('POST', path, reserves, search);
      },
    };
  }

  return (
    <>
      <RangeTool
        name={`manual-local-reserve-${connectionId}`}
        input={input}
        isEdited={input.range !== ''}
        version={version}
        check={check}
        write={write}
        saveLabel={t('manualPlanning.saveReserve')}
        onSaved={() => setInput({ range: '' })}
      >
        <RangeField
          label={t('manualPlanning.groupRange')}
          value={input.range}
          onChange={(range) => setInput({ range })}
        />
      </RangeTool>
      <QueryState query={tubes} />
    </>
  );
}
