import { keepPreviousData, useQuery } from '@tanstack/react-query';
import type { Version } from '../../core/contracts/fields.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { DraftPlan } from '../draft/DraftPlan.ts';
import { allPlanTubesQuery, namePlanTube } from '../planTubes.ts';
import { reserveTubes } from '../reserveTubes.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import { chooseReserves } from './chooseReserves.ts';
import { RangeField } from './RangeField.tsx';
import { type RangePreview, RangeTool } from './RangeTool.tsx';
import { useRangeInput } from './useRangeInput.ts';

interface Props {
  readonly projectId: string;
  readonly planId: string;
  readonly connectionId: string;
  readonly cables: DraftPlan['cables'];
  /** The plan's version. */
  readonly version: Version;
  readonly pop: boolean;
}

/** Reserves a whole range of a cable's free tubes in one step. */
export function LocalReserveRange(props: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('manualPlanning.reserveRange')} onDemand>
      <p className="soft">{t('manualPlanning.reserveLocal')}</p>
      <ReserveForm {...props} />
    </CollapsibleSection>
  );
}

function ReserveForm({ projectId, planId, connectionId, cables, version, pop }: Props) {
  const { t } = useTexts();
  const { name } = usePlanCableNames();
  const key = `reserve-range:${planId}/${connectionId}`;
  const { input, setInput, isEdited, forgetSent } = useRangeInput(key, { range: '' }, ['range']);
  const write = useFibreWrite();
  const place = { kind: pop ? 'Pop' : 'Muffe', projectId, planId, connectionId } as const;
  const tubes = useQuery({ ...allPlanTubesQuery(place, version), placeholderData: keepPreviousData });
  if (!tubes.data) return <QueryState query={tubes} />;
  const { data } = tubes;

  function check(): RangePreview {
    const reserves = chooseReserves(data, input.range);
    const ids = reserves.map(({ id }) => id);
    return {
      lines: reserves.map(
        ({ number }) =>
          `${namePlanTube(cables, { connectionId, number })} → ${t('manualPlanning.states.RESERVE')}`,
      ),
      write: (newestVersion) => reserveTubes(place, newestVersion, ids),
    };
  }

  return (
    <section aria-label={name(connectionId, null)}>
      <RangeTool
        name={`manual-local-reserve-${connectionId}`}
        input={input}
        isEdited={isEdited}
        version={version}
        check={check}
        write={write}
        saveLabel={t('manualPlanning.saveReserve')}
        forgetSent={forgetSent}
      >
        <RangeField
          label={t('manualPlanning.groupRange')}
          value={input.range}
          onChange={(range) => setInput({ range })}
        />
      </RangeTool>
      <QueryState query={tubes} />
    </section>
  );
}
