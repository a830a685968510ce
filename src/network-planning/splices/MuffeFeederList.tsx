import { ChevronRight, Plus } from 'lucide-react';
import type { Ref } from 'react';
import { naturalCompare } from '../../core/display/naturalCompare.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { describeCable } from '../namePlanningCable.ts';
import { FeederProgress } from './FeederProgress.tsx';
import { MissingFeeder } from './MissingFeeder.tsx';
import { measureFeeders, openFeeder } from './muffePlanState.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';

interface Props extends MuffePlanningProps {
  readonly heading: Ref<HTMLHeadingElement> | undefined;
}

/** Lists the cables that leave the closure, with their destinations and progress. Also adds new ones. */
export function MuffeFeederList(props: Props) {
  const { muffeId, workspace, tubes, planning, feeder, heading, onAsk } = props;
  const { draft, openPlace } = planning;
  const { t } = useTexts();
  const rows = measureFeeders(workspace.cables, feeder, planning.connected, tubes)
    .map((measured) => ({ ...measured, ...describeCable(measured.feeder, muffeId, workspace.cables) }))
    .toSorted((a, b) => naturalCompare(a.name, b.name));
  const isMissing = Boolean(draft.farPoint) && !feeder;

  return (
    <section className="panel feeders" aria-labelledby="muffe-feeders">
      <h3 id="muffe-feeders" ref={heading} tabIndex={-1}>
        {t('planningFlow.existingCable')}
      </h3>
      <p className="soft">{t('planningFlow.muffeIntro')}</p>
      <button
        type="button"
        className={rows.length === 0 && !isMissing ? 'primary' : undefined}
        onClick={() => onAsk('kvz')}
      >
        <Plus size={20} aria-hidden />
        {t('simplePlanning.add.kvz')}
      </button>
      {isMissing && <MissingFeeder {...props} />}
      {rows.length > 0 && (
        <ul className="rows">
          {rows.map(({ name, place, look, ...measured }) => (
            <li key={measured.feeder.id}>
              <button
                type="button"
                aria-current={measured.feeder === feeder || undefined}
                onClick={() => openPlace(openFeeder(measured.feeder, muffeId))}
              >
                <span>
                  <b>{[name, place].filter(Boolean).join(' → ')}</b>
                  <small>{look}</small>
                  <FeederProgress {...measured} />
                </span>
                <ChevronRight size={20} aria-hidden />
              </button>
            </li>
          ))}
        </ul>
      )}
      <CollapsibleSection title={t('planningFlow.more')}>
        <button type="button" onClick={() => onAsk('muffen')}>
          {t('planningFlow.transit')}
        </button>
      </CollapsibleSection>
    </section>
  );
}
