import { memo, type Ref, useCallback, useId, useMemo, useRef } from 'react';
import type { PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { nameTwinMark } from '../../core/display/cableTwins.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameTube, tubeWord } from '../../core/display/nameTube.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CheckCell } from '../CheckCell.tsx';
import { LostTubes } from '../LostTubes.tsx';
import type { HkDraft } from './BulkHkMapping.tsx';
import { proposePairs, type TrunkTube } from './hkMapping.ts';

/** Divisible by every number of columns from 1 to 6, so that each block ends with a full row. */
const BLOCK_SIZE = 60;

interface Props {
  readonly heading: Ref<HTMLHeadingElement>;
  readonly muffeId: string;
  readonly trunk: PlanningCable;
  readonly cables: readonly PlanningCable[];
  readonly trunkTubes: readonly TrunkTube[];
  /** The feeder's tubes that the selected tubes can be paired with. */
  readonly feederTubes: readonly PlanningTube[];
  /** Number of the feeder's tubes in reserve that could be added to `feederTubes`. */
  readonly spareCount: number;
  readonly selected: ReadonlySet<string>;
  readonly onChange: (change: (draft: HkDraft) => HkDraft) => void;
}

/** Selects the tubes of a trunk cable that will be spliced to the feeder. */
export function HkChoice(props: Props) {
  const { heading, muffeId, trunk, cables, trunkTubes, feederTubes, spareCount, selected, onChange } = props;
  const { t, language } = useTexts();
  const countId = useId();
  // Memoized, since naming hundreds of tubes again at every click would be slow.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts depend on `language`
  const blocks = useMemo(() => {
    const nameFeederTube = prepareTubeNames(cables, muffeId);
    const cells = trunkTubes.map(({ tube, state, canBeTaken, leadsTo }) => ({
      id: tube.id,
      name: nameTube(tube.number, trunk),
      canBeTaken,
      state: [t(`bulkMuffe.states.${state}`), leadsTo && nameFeederTube(leadsTo)].filter(Boolean).join(' · '),
    }));
    return Array.from({ length: Math.ceil(cells.length / BLOCK_SIZE) }, (_, index) =>
      cells.slice(index * BLOCK_SIZE, (index + 1) * BLOCK_SIZE),
    );
  }, [trunk, trunkTubes, cables, muffeId, language]);
  const toggle = useCallback(
    (id: string, isChecked: boolean) =>
      onChange((draft) => {
        const next = new Set(draft.selected);
        if (isChecked) next.add(id);
        else next.delete(id);
        return { ...draft, selected: next };
      }),
    [onChange],
  );
  const chosen = trunkTubes.filter(({ tube }) => selected.has(tube.id));
  const lost = chosen.filter(({ canBeTaken }) => !canBeTaken);
  const isTooMany = chosen.length > feederTubes.length;
  const actions = useRef<HTMLDivElement>(null);
  useFocusWhenLost(actions, spareCount);

  function propose() {
    const proposal = proposePairs(
      chosen.map(({ tube }) => tube),
      feederTubes,
    );
    onChange((draft) => ({ ...draft, proposal }));
  }

  return (
    <>
      <h4 ref={heading} tabIndex={-1}>
        <ColoredName mark={<CableColorDot color={trunk.cableColor} />}>{t('bulkMuffe.choose')}</ColoredName>
      </h4>
      <div className="check-cells">
        {blocks.map((cells) => (
          <TubeBlock
            key={cells[0]?.id}
            cells={cells}
            ticked={cells
              .filter(({ id }) => selected.has(id))
              .map(({ id }) => id)
              .join(' ')}
            onToggle={toggle}
          />
        ))}
      </div>
      <LostTubes
        cable={trunk}
        hereId={muffeId}
        cables={cables}
        tubes={lost.map(({ tube }) => tube)}
        onDiscard={(tubeId) => toggle(tubeId, false)}
      />
      {isTooMany && <p role="alert">{t('bulkMuffe.tooMany', { count: feederTubes.length })}</p>}
      {isTooMany && spareCount > 0 && (
        <button type="button" onClick={() => onChange((draft) => ({ ...draft, takesReserve: true }))}>
          {t('planningFlow.takeFromReserve', { count: spareCount })}
        </button>
      )}
      <div className="actions" ref={actions} tabIndex={-1}>
        <button
          type="button"
          className="primary"
          disabled={chosen.length === 0 || isTooMany || lost.length > 0}
          aria-describedby={countId}
          onClick={propose}
        >
          {t('bulkMuffe.assign')}
        </button>
        <p id={countId} role="status" className="off-reason">
          {t('bulkMuffe.selected', { count: chosen.length })}
        </p>
      </div>
    </>
  );
}

interface TubeCell {
  readonly id: string;
  readonly name: string;
  readonly canBeTaken: boolean;
  readonly state: string;
}

interface BlockProps {
  readonly cells: readonly TubeCell[];
  /** Ids of the selected tubes, joined into one string so that `memo` can compare them. */
  readonly ticked: string;
  readonly onToggle: (id: string, isChecked: boolean) => void;
}

/** Cells for some of the trunk cable's tubes. Memoized, so that a click rerenders only the cells of one block. */
const TubeBlock = memo(function TubeBlock({ cells, ticked, onToggle }: BlockProps) {
  const { t } = useTexts();
  const tickedIds = new Set(ticked.split(' '));
  return (
    <div className="cell-block">
      {cells.map(({ id, name, canBeTaken, state }) => {
        const isChecked = tickedIds.has(id);
        return (
          <CheckCell
            key={id}
            id={id}
            name={name}
            state={canBeTaken && isChecked ? t('bulkMuffe.states.selected') : state}
            isChecked={isChecked}
            isDisabled={!canBeTaken && !isChecked}
            onToggle={onToggle}
          />
        );
      })}
    </div>
  );
});

/**
 * Returns a function that names a feeder's tube by where it leads. The common part of the names is computed once
 * per cable, since a trunk cable has hundreds of tubes.
 */
function prepareTubeNames(cables: readonly PlanningCable[], muffeId: string) {
  const starts = new Map(
    cables.map((feeder) => {
      const farEnd = feeder.ends.find(({ endpoint }) => endpoint.id !== muffeId);
      const places = [cleanLabel(farEnd?.endpoint.label, ''), nameTwinMark(feeder, cables)];
      const parts = [...places.filter(Boolean), tubeWord(feeder, 'target')];
      return [feeder.id, parts.map((part) => part.replaceAll(' ', '\u00a0')).join(' / ')];
    }),
  );
  return ({ connectionId, number }: PlanningTube) => `${starts.get(connectionId) ?? ''}\u00a0${number}`;
}
