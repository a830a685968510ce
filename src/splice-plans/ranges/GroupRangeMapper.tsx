import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSearchParams } from 'react-router';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { Version } from '../../core/contracts/fields.ts';
import type { PlanningContext } from '../../core/contracts/planning.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addPairs } from '../addPairs.ts';
import '../draft/draft.css';
import type { DraftPlan } from '../draft/DraftPlan.ts';
import { namePlanTube } from '../planTubes.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import { mapTubeRanges, type TubeRanges } from './mapTubeRanges.ts';
import { PlanCableSelect } from './PlanCableSelect.tsx';
import { listPlanCables, namePlanCable, planningContextQuery } from './planningContext.ts';
import { RangeField } from './RangeField.tsx';
import { type RangePreview, RangeTool } from './RangeTool.tsx';
import { requireFreeTubes } from './requireFreeTubes.ts';
import { useRangeInput } from './useRangeInput.ts';

interface Props {
  readonly projectId: string;
  readonly planId: string;
  /** The plan's version. */
  readonly version: Version;
  readonly cables: DraftPlan['cables'];
}

const sides = [
  { role: 'INCOMING', cable: 'sourceCableId', range: 'sourceRange', label: 'manualPlanning.hkRange' },
  { role: 'OUTGOING', cable: 'targetCableId', range: 'targetRange', label: 'manualPlanning.bdRange' },
] as const;

/** Splices a range of one cable's tubes onto an equally long range of another cable's tubes. */
export function GroupRangeMapper(props: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('manualPlanning.rangeMapping')} onDemand>
      <Mapping {...props} />
    </CollapsibleSection>
  );
}

function Mapping(props: Props) {
  const { projectId, planId, version } = props;
  const { t } = useTexts();
  const key = queryKeys.reziz('manual-range-context', projectId, planId, version);
  const context = useQuery({
    ...planningContextQuery(key, projectId, planId),
    placeholderData: keepPreviousData,
  });
  return (
    <>
      <p className="soft">{t('manualPlanning.rangeHint')}</p>
      {context.data && <MappingForm {...props} context={context.data} />}
      <QueryState query={context} />
    </>
  );
}

interface FormProps extends Props {
  readonly context: PlanningContext;
}

function MappingForm({ projectId, planId, version, cables, context }: FormProps) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const [parameters] = useSearchParams();
  const write = useFibreWrite();
  const { nameWithFarEnd } = usePlanCableNames();
  const {
    input: ranges,
    setInput,
    isEdited,
    forgetSent,
  } = useRangeInput<TubeRanges>(
    `group-range:${planId}`,
    { sourceCableId: '', sourceRange: '', targetCableId: parameters.get('cable') ?? '', targetRange: '' },
    ['sourceRange', 'targetRange'],
  );
  const change = (fields: Partial<TubeRanges>) => setInput((current) => ({ ...current, ...fields }));

  async function check(): Promise<RangePreview> {
    const { source, target, pairs } = mapTubeRanges(context, ranges);
    const usedIds = new Set(pairs.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]));
    await Promise.all(
      [source, target].map((cable) => {
        const place = { kind: 'Muffe', projectId, planId, connectionId: cable.id } as const;
        return requireFreeTubes(cache, place, {
          cable,
          tubes: cable.tubes.filter(({ id }) => usedIds.has(id)),
        });
      }),
    );
    return {
      title: [source, target].map((cable) => nameWithFarEnd(cable.id, namePlanCable(cable))).join(' → '),
      lines: pairs.map(({ sourceNumber, targetNumber, rezizCount }) => {
        const from = namePlanTube(cables, { connectionId: source.id, number: sourceNumber }, 'source');
        const to = namePlanTube(cables, { connectionId: target.id, number: targetNumber }, 'target');
        return `${from} → ${to} · ${rezizCount}F`;
      }),
      write: (newestVersion) =>
        addPairs(projectId, planId, {
          version: newestVersion,
          deriveDependencies: true,
          pairs: pairs.map(({ sourceTubeId, targetTubeId }) => ({ sourceTubeId, targetTubeId, note: null })),
        }),
    };
  }

  return (
    <RangeTool
      name="manual-group-range"
      input={ranges}
      isEdited={isEdited}
      version={version}
      check={check}
      write={write}
      saveLabel={t('manualPlanning.saveMapping')}
      note={t('manualPlanning.draftOnly')}
      forgetSent={forgetSent}
    >
      <div className="splice-ends">
        {sides.map(({ role, cable, range, label }) => (
          <fieldset key={role} className="stack">
            <legend>{t(`reziz.roles.${role}`)}</legend>
            <PlanCableSelect
              cables={listPlanCables(context, role)}
              value={ranges[cable]}
              onChange={(id) => change({ [cable]: id })}
            />
            <RangeField
              label={t(label)}
              value={ranges[range]}
              onChange={(text) => change({ [range]: text })}
            />
          </fieldset>
        ))}
      </div>
    </RangeTool>
  );
}
