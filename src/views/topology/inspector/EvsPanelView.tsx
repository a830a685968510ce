import { ChoiceButtons } from '../../../core/ui/ChoiceButtons.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { useEmptyText } from '../../PartialProjectContext.ts';
import type { EvsPanel, EvsSlot, TopologyNode } from '../TopologyModel.ts';
import { listSlotContent, nameSlot } from './describeSlot.ts';
import { EvsSlotButton } from './EvsSlotButton.tsx';
import { isFeeding } from './offerPanels.ts';

export interface ChosenSlot {
  readonly panelKey: string;
  /** Cassette and side, separated by ":". */
  readonly slotKey?: string | undefined;
}

interface Props {
  readonly node: TopologyNode;
  readonly panels: readonly EvsPanel[];
  readonly chosen: ChosenSlot;
  readonly onChoose: (chosen: ChosenSlot) => void;
}

const CASSETTES = [1, 2, 3];

/** Shows how the positions of an EVS are used. */
export function EvsPanelView({ node, panels, chosen, onChoose }: Props) {
  const { t } = useTexts();
  const emptyText = useEmptyText('topologyCad.evs.noPanels');
  const panel = panels.find(({ key }) => key === chosen.panelKey) ?? panels[0];
  if (!panel) return <p className="soft">{t(emptyText)}</p>;

  const hasSeveralPops = panels.some(({ popId }) => popId !== panel.popId);
  const choose = (slotKey: string) =>
    onChoose({ panelKey: panel.key, slotKey: slotKey === chosen.slotKey ? undefined : slotKey });
  return (
    <>
      <ChoiceButtons
        label={t('topologyCad.evs.selectPanel')}
        items={panels.map(({ key, number, popLabel }) => ({
          value: key,
          label: `EVS ${number}${hasSeveralPops ? ` · ${popLabel}` : ''}`,
        }))}
        value={panel.key}
        onChange={(panelKey) => onChoose({ panelKey })}
      />
      <div>
        <h3>{`${panel.popLabel} · EVS ${panel.number}`}</h3>
        <p className="soft">{t('topologyCad.evs.capacityHint')}</p>
      </div>
      <EvsLegend panel={panel} />
      {CASSETTES.map((cassette) => {
        const slots = panel.slots.filter((slot) => slot.cassette === cassette);
        const selected = slots.find((slot) => keyOf(slot) === chosen.slotKey);
        return (
          <section key={cassette} className="cassette-slots">
            <h4>
              {t('topologyCad.evs.cassetteTitle', {
                number: cassette,
                start: 24 * (cassette - 1) + 1,
                end: 24 * cassette,
              })}
            </h4>
            {slots.map((slot) => (
              <EvsSlotButton
                key={slot.side}
                slot={slot}
                isSelected={slot === selected}
                isFeeding={isFeeding(slot, node)}
                onChoose={() => choose(keyOf(slot))}
              />
            ))}
            {selected && <SlotDetail evs={panel.number} slot={selected} />}
          </section>
        );
      })}
    </>
  );
}

function keyOf({ cassette, side }: EvsSlot): string {
  return `${cassette}:${side}`;
}

function EvsLegend({ panel }: { readonly panel: EvsPanel }) {
  const { t } = useTexts();
  const { occupiedCount, reserveCount, freeCount, conflictCount } = panel;
  const entries = [
    ['OCCUPIED', occupiedCount],
    ['RESERVE', reserveCount],
    ['FREE', freeCount],
    ['CONFLICT', conflictCount],
  ] as const;
  return (
    <ul className="evs-legend">
      {entries.map(
        ([status, count]) =>
          (status !== 'CONFLICT' || count > 0) && (
            <li key={status} data-status={status}>
              {`${t(`topologyCad.evs.status.${status}`)} (${count})`}
            </li>
          ),
      )}
    </ul>
  );
}

function SlotDetail({ evs, slot }: { readonly evs: number; readonly slot: EvsSlot }) {
  const { t } = useTexts();
  const lines = listSlotContent(slot);
  return (
    <div role="status" className="slot-detail">
      <b>{`EVS ${evs} · ${t('fieldPlan.cassette')} ${slot.cassette} · ${nameSlot(slot)}`}</b>
      {lines.length === 0 ? (
        <p>{t('topologyCad.evs.freeSlotHint')}</p>
      ) : (
        <ul>
          {lines.map((line) => (
            <li key={line}>{line}</li>
          ))}
        </ul>
      )}
    </div>
  );
}
