import { Plus } from 'lucide-react';
import { useMemo } from 'react';
import type { MuffeWorkspace, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import { BulkHkMapping } from './BulkHkMapping.tsx';
import type { TubeIndex } from './indexWorkspace.ts';
import type { MuffeQuestion } from './MuffePlanning.tsx';
import type { MuffeChoices, MuffePlanDraft } from './muffePlanDraft.ts';
import { countConnected, listTrunks } from './muffePlanState.ts';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  readonly feeder: PlanningCable;
  readonly workspace: MuffeWorkspace;
  readonly tubes: TubeIndex;
  readonly draft: MuffePlanDraft;
  readonly onChange: (choose: () => Partial<MuffeChoices>) => void;
  readonly onAsk: (question: MuffeQuestion) => void;
}

/** One cable that leads on, and which tubes of the trunks its own are spliced to. */
export function MuffeFeeder(props: Props) {
  const { projectId, muffeId, feeder, workspace, tubes, draft, onChange, onAsk } = props;
  const { t } = useTexts();
  const trunks = useMemo(() => listTrunks(workspace.cables, feeder), [workspace, feeder]);
  const reserved = useMemo(
    () => new Set([...workspace.reserves.map(({ tubeId }) => tubeId), ...draft.reserves]),
    [workspace, draft.reserves],
  );
  const isUnset = Boolean(feeder.kvzId) && !feeder.kvzPlanConfigured;
  return (
    <section className="panel stack" aria-labelledby="muffe-feeder">
      <h3 id="muffe-feeder">
        <CableColorDot color={feeder.cableColor} />
        {namePlanningCable(feeder, muffeId)}
      </h3>
      {isUnset ? (
        <button type="button" className="primary" onClick={() => onAsk('active')}>
          {t('planningFlow.chooseActive')}
        </button>
      ) : (
        <>
          <p role="status">
            {t(
              feeder.kvzId ? 'planningFlow.mappingCount' : 'planningFlow.transitCount',
              countConnected(feeder, workspace, draft, tubes),
            )}
          </p>
          <BulkHkMapping
            projectId={projectId}
            muffeId={muffeId}
            feeder={feeder}
            workspace={workspace}
            trunks={trunks}
            tubes={tubes}
            reserved={reserved}
            mapping={draft.mapping}
            onChange={(mapping) => onChange(() => ({ mapping }))}
          />
          <button type="button" onClick={() => onAsk('trunk')}>
            <Plus size={20} aria-hidden />
            {t('planningFlow.addTrunk')}
          </button>
        </>
      )}
    </section>
  );
}
