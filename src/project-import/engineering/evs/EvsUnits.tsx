/*
 * Shows the EVS units that exist at the POP, each with its slots, and below them the form passed
 * in as children. The data flows one way, from the units to their slots, and nothing here changes
 * it. The only state is whether the user was already adding a unit when the section first
 * appeared.
 */
import './evs.css';
import { TriangleAlert } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { EngineeringEvsSlot, EngineeringEvsUnit } from '../../../core/contracts/engineeringWorkspace.ts';
import { useIsWide } from '../../../core/platform/useIsWide.ts';
import { CollapsibleSection } from '../../../core/ui/CollapsibleSection.tsx';
import { useTexts } from '../../../translations/useTexts.ts';

interface Props {
  readonly units: readonly EngineeringEvsUnit[];
  /**
   * Whether the user has begun to add a unit. The section is then open from the start, for example after a new
   * sign-in.
   */
  readonly isAdding: boolean;
  /** The form that adds a unit. */
  readonly children: ReactNode;
}

/**
 * Three cassettes with positions A and B each. It serves only as the total in the heading, while
 * the number of free slots comes with the unit.
 */
const SLOTS_PER_UNIT = 6;

/** Lists the existing units and the cables on them. Collapsed on a phone, where the distribution comes first. */
export function EvsUnits({ units, isAdding, children }: Props) {
  const { t } = useTexts();
  const isWide = useIsWide();
  // The state keeps the value of the first render, so the section doesn't open or close by itself
  // when the user starts or finishes adding a unit later.
  const [wasAdding] = useState(isAdding);
  return (
    <CollapsibleSection
      open={isWide || wasAdding}
      onDemand
      title={`${t('projectImport.engineering.editors.evsExistingTitle')} (${units.length})`}
    >
      <div className="import-evs-units">
        {units.map((unit) => (
          <Unit key={unit.id} unit={unit} />
        ))}
      </div>
      {children}
    </CollapsibleSection>
  );
}

function Unit({ unit: { evsNumber, panelNumber, freeSlots: free, slots } }: { unit: EngineeringEvsUnit }) {
  const { t } = useTexts();
  return (
    <section>
      <div className="heading">
        <h4>
          EVS {evsNumber}
          {panelNumber !== null && ` (P${panelNumber})`}
        </h4>
        <small>{t('projectImport.engineering.editors.evsSlotsCount', { free, total: SLOTS_PER_UNIT })}</small>
      </div>
      <ul>
        {slots.map((slot) => (
          <Slot key={`${slot.cassetteNumber}${slot.positionCode}`} slot={slot} />
        ))}
      </ul>
    </section>
  );
}

function Slot({ slot }: { readonly slot: EngineeringEvsSlot }) {
  const { t } = useTexts();
  const { cassetteNumber, positionCode, rezizStart, rezizEnd, conflictCount, unavailableReason } = slot;
  // A count of 1 is no conflict; it takes at least two.
  const isInConflict = conflictCount > 1;
  // A conflict outranks occupancy: an occupied slot with a count of 2 shows "2× !" and not its
  // cable. The state is also part of the CSS class name, so renaming one means changing the
  // stylesheet too.
  const state = isInConflict ? 'conflict' : slot.occupied ? 'occupied' : 'free';
  return (
    <li className={`import-evs-slot-${state}`}>
      <b>
        K{cassetteNumber} {positionCode}
      </b>
      <small>
        {rezizStart}–{rezizEnd}
      </small>
      <span>
        {state === 'conflict' && (
          <>
            <TriangleAlert size={14} aria-hidden /> {conflictCount}× !
          </>
        )}
        {state === 'occupied' && `${slot.occupiedByCableLabel} #${slot.occupiedByHkBd ?? '—'}`}
        {state === 'free' && t('projectImport.engineering.editors.evsSlotFree')}
      </span>
      {unavailableReason && <small>{unavailableReason}</small>}
    </li>
  );
}
