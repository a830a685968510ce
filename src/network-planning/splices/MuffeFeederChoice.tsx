import { Plus } from 'lucide-react';
import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import type { TubeIndex } from './indexWorkspace.ts';
import type { MuffeQuestion } from './MuffePlanning.tsx';
import type { MuffePlanDraft } from './muffePlanDraft.ts';
import { listFeeders } from './muffePlanState.ts';

interface Props {
  readonly muffeId: string;
  readonly workspace: MuffeWorkspace;
  readonly tubes: TubeIndex;
  readonly draft: MuffePlanDraft;
  readonly onOpen: (place: { readonly feeder: string }) => void;
  readonly onAsk: (question: MuffeQuestion) => void;
}

/** Which cabinet or closure one plans the way to, and by which cable. */
export function MuffeFeederChoice({ muffeId, workspace, draft, onOpen, onAsk }: Props) {
  const { t } = useTexts();
  const feeders = listFeeders(workspace.cables, draft);
  return (
    <section className="panel stack">
      <p className="soft">{t('planningFlow.muffeIntro')}</p>
      <button type="button" className={draft.farPoint ? undefined : 'primary'} onClick={() => onAsk('kvz')}>
        <Plus size={20} aria-hidden />
        {t('simplePlanning.add.kvz')}
      </button>
      {feeders.length > 1 && (
        <label>
          {t('reziz.physicalCable')}
          <select value={draft.feeder} onChange={({ target }) => onOpen({ feeder: target.value })}>
            <option value="">{t('topology.choose')}</option>
            {feeders.map((cable) => (
              <option key={cable.id} value={cable.id}>
                {namePlanningCable(cable, muffeId)}
              </option>
            ))}
          </select>
        </label>
      )}
      {draft.farPoint && !draft.feeder && (
        <button type="button" onClick={() => onAsk('feeder')}>
          <Plus size={20} aria-hidden />
          {t('simplePlanning.addCable')}
        </button>
      )}
      <CollapsibleSection title={t('planningFlow.more')}>
        <button type="button" onClick={() => onAsk('muffen')}>
          {t('planningFlow.transit')}
        </button>
      </CollapsibleSection>
    </section>
  );
}
