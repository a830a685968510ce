import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { Version } from '../../core/contracts/fields.ts';
import type { PlanningContext } from '../../core/contracts/planning.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { usePlanAnswer } from '../../editing/writing/useFibreWrite.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addPopSplices } from '../addPopSplices.ts';
import type { DraftPlan } from '../draft/DraftPlan.ts';
import { namePlanTube } from '../planTubes.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import { EvsOccupancyForm } from './EvsOccupancyForm.tsx';
import { PlanCableSelect } from './PlanCableSelect.tsx';
import { chooseTrunkTubes, placeTubes } from './placeOnEvs.ts';
import { listPlanCables, namePlanCable, planningContextQuery } from './planningContext.ts';
import { planningEvsQuery } from './planningEvsQuery.ts';
import { RangeField } from './RangeField.tsx';
import { type RangePreview, RangeTool } from './RangeTool.tsx';
import { askedAnew, requireFreeTubes } from './requireFreeTubes.ts';
import { useRangeInput } from './useRangeInput.ts';

interface Props {
  readonly projectId: string;
  readonly popId: string;
  readonly planId: string;
  /** The plan's version. */
  readonly version: Version;
  readonly cables: DraftPlan['cables'];
}

/** Places up to six tubes of a trunk cable on the free positions of one EVS. */
export function EvsRangeMapper(props: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('manualPlanning.evsRanges')} onDemand>
      <Placement {...props} />
    </CollapsibleSection>
  );
}

function Placement(props: Props) {
  const { projectId, planId, version } = props;
  const { t } = useTexts();
  const key = queryKeys.reziz('popPlan', 'manual-evs-context', planId, version);
  const context = useQuery({
    ...planningContextQuery(key, projectId, planId),
    placeholderData: keepPreviousData,
  });
  return (
    <>
      <p className="soft">{t('manualPlanning.evsRangeHint')}</p>
      {context.data && <PlacementForm {...props} context={context.data} />}
      <QueryState query={context} />
    </>
  );
}

interface FormProps extends Props {
  readonly context: PlanningContext;
}

const firstInput = { cableId: '', range: '', evsNumber: '1' };
type Input = typeof firstInput;

function PlacementForm({ projectId, popId, planId, version, cables, context }: FormProps) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const { nameWithFarEnd } = usePlanCableNames();
  // Not `useFibreWrite`: it would shorten the body to rows without the EVS's version.
  const write = useServerWrite('fibre', { onAnswer: usePlanAnswer() });
  const { input, setInput, isEdited, forgetSent } = useRangeInput(`evs-range:${planId}`, firstInput, [
    'range',
  ]);
  /** The input for which the chosen EVS turned out to have an unconfirmed occupancy. */
  const [unknownFor, setUnknownFor] = useState<Input>();
  const change = (fields: Partial<Input>) => setInput((current) => ({ ...current, ...fields }));
  const place = { kind: 'Pop', projectId, planId, connectionId: input.cableId } as const;
  const evsQuery = planningEvsQuery(projectId, popId, Number(input.evsNumber));

  // A new `input` object makes `RangeTool` discard its error, so `change({})` removes it after the occupancy has
  // been confirmed. Not called during a check, whose result would be discarded, too.
  const isChecking = useRef(false);
  function check(): Promise<RangePreview> {
    isChecking.current = true;
    return prepare().finally(() => {
      isChecking.current = false;
    });
  }

  async function prepare(): Promise<RangePreview> {
    const trunk = chooseTrunkTubes(context, input.cableId, input.range);
    await requireFreeTubes(cache, place, trunk);
    const evs = await cache.fetchQuery({ ...evsQuery, ...askedAnew });
    if (!evs) throw new ApiError(404, 'NOT_FOUND');
    if (!evs.occupancyConfirmedAt) {
      setUnknownFor(input);
      throw new ApiError(409, 'EVS_OCCUPANCY_UNKNOWN');
    }
    const placed = placeTubes(trunk.tubes, evs);
    return {
      title: nameWithFarEnd(trunk.cable.id, namePlanCable(trunk.cable)),
      lines: placed.map(({ tube: { number }, position: { cassetteNumber, code, cassetteRezizRange } }) =>
        [
          `${namePlanTube(cables, { connectionId: input.cableId, number }, 'source')} → EVS ${evs.number}`,
          `${t('pop.cassette')} ${cassetteNumber}`,
          code,
          cassetteRezizRange.join('–'),
        ].join(' · '),
      ),
      write: (newestVersion) =>
        addPopSplices(projectId, planId, {
          version: newestVersion,
          deriveDependencies: true,
          expectedEvsVersions: [{ evsId: evs.id, version: evs.version }],
          assignments: placed.map(({ tube, position }) => ({
            sourceTubeId: tube.id,
            evsId: evs.id,
            cassetteId: position.cassetteId,
            positionId: position.id,
            note: null,
            source: null,
          })),
        }),
    };
  }

  return (
    <>
      <RangeTool
        name="manual-evs-range"
        input={input}
        isEdited={isEdited}
        version={version}
        check={check}
        write={write}
        saveLabel={t('manualPlanning.saveMapping')}
        forgetSent={forgetSent}
      >
        <PlanCableSelect
          cables={listPlanCables(context)}
          value={input.cableId}
          onChange={(cableId) => change({ cableId })}
        />
        <RangeField
          label={t('manualPlanning.hkRange')}
          value={input.range}
          onChange={(range) => change({ range })}
        />
        <TextField
          label={t('pop.evsNumber')}
          type="number"
          inputMode="numeric"
          min={1}
          step={1}
          value={input.evsNumber}
          onChange={({ target }) => change({ evsNumber: target.value })}
          required
        />
      </RangeTool>
      {unknownFor === input && (
        <EvsOccupancyForm
          projectId={projectId}
          evsQuery={evsQuery}
          onConfirmed={() => !isChecking.current && change({})}
        />
      )}
    </>
  );
}
