import { ArrowLeft, Plus } from 'lucide-react';
import { type Ref, useMemo } from 'react';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import { BulkHkMapping } from './BulkHkMapping.tsx';
import { FeederProgress } from './FeederProgress.tsx';
import { isCabinetUnset, listTrunks, measureFeeder } from './muffePlanState.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';

interface Props extends MuffePlanningProps {
  readonly feeder: PlanningCable;
  readonly heading: Ref<HTMLHeadingElement>;
}

/** Plans a cable that leaves the closure: which trunk tubes its own tubes are spliced to. */
export function MuffeFeeder(props: Props) {
  const { projectId, muffeId, feeder, workspace, tubes, planning, heading, onAsk, onTicked } = props;
  const { draft, reserved, change } = planning;
  const { t } = useTexts();
  const trunks = useMemo(() => listTrunks(workspace.cables, feeder), [workspace, feeder]);
  return (
    <section className="panel feeder" aria-labelledby="muffe-feeder">
      <button
        type="button"
        className="way-back"
        onClick={() => planning.openPlace({ farPoint: '', feeder: '' })}
      >
        <ArrowLeft size={20} aria-hidden />
        {t('planningFlow.existingCable')}
      </button>
      <h3 id="muffe-feeder" ref={heading} tabIndex={-1}>
        <ColoredName mark={<CableColorDot color={feeder.cableColor} />}>
          {namePlanningCable(feeder, muffeId, workspace.cables)}
        </ColoredName>
      </h3>
      {isCabinetUnset(feeder) ? (
        <button type="button" className="primary" onClick={() => onAsk('active')}>
          {t('planningFlow.chooseActive')}
        </button>
      ) : (
        <>
          <p role="status">
            <FeederProgress {...measureFeeder(feeder, planning.connected, tubes)} />
          </p>
          <BulkHkMapping
            key={feeder.id}
            projectId={projectId}
            muffeId={muffeId}
            feeder={feeder}
            workspace={workspace}
            trunks={trunks}
            tubes={tubes}
            reserved={reserved}
            mapping={draft.mapping}
            onChange={(mapping) => change(() => ({ mapping }))}
            onTicked={onTicked}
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
