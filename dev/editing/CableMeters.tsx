/*
 * Shows the fields for cable meters on two cables kept in React state. Both the field for one
 * cable and the bar for all cables save by waiting a moment and then replacing the cable in that
 * state, which renders both again with the new values. A last bar without rows and drums shows the
 * empty case.
 */
import { useState } from 'react';
import { CableMeterField } from '../../src/editing/cables/CableMeterField.tsx';
import type { CableLengthRow } from '../../src/editing/cables/cableLengthEntry.ts';
import { MuffeCableLengthBar } from '../../src/editing/cables/MuffeCableLengthBar.tsx';
import { cableDrums, makeCable } from '../../src/editing/editingFixtures.ts';
import { useTexts } from '../../src/translations/useTexts.ts';
import { waitForServer } from './waitForServer.ts';

/**
 * Has to differ from the id of the first cable, because replace() and the React keys tell cables
 * apart by id.
 */
const secondCable = 'cccccccc-0000-4000-8000-000000000002';

export function CableMeters() {
  const { t } = useTexts();
  const [cables, setCables] = useState([
    withMarkers(makeCable({ cableDrumId: cableDrums[3]?.id ?? null }), [20, 120.5], [true, false]),
    makeCable({ id: secondCable, cableDesignation: 'HK-12A08', rezizCount: 288 }),
  ]);

  // Changes the cable as it is when the update runs, not as it was when saving began, so two saves
  // that overlap in their waiting time don't undo each other.
  function replace(cableId: string, change: (cable: Cable) => Cable) {
    setCables((current) => current.map((cable) => (cable.id === cableId ? change(cable) : cable)));
  }

  return (
    <section className="panel">
      <h2>{t('cableData')}</h2>
      {cables.map((cable) => (
        <CableMeterField
          key={cable.id}
          name={cable.cableDesignation ?? cable.lineIdentifier}
          ends={cable.ends}
          drums={cableDrums}
          rezizCount={cable.rezizCount}
          currentDrumId={cable.cableDrumId ?? null}
          onSave={async (end, marker, physicalLabelInstalled, cableDrumId) => {
            await waitForServer();
            // Only the end that was saved gets a new marker and a higher version. A cableDrumId of
            // undefined keeps the current drum, while null removes it.
            replace(cable.id, (current) => ({
              ...current,
              cableDrumId: cableDrumId === undefined ? current.cableDrumId : cableDrumId,
              ends: current.ends.map((each) =>
                each.id === end.id
                  ? { ...each, marker, physicalLabelInstalled, version: each.version + 1 }
                  : each,
              ),
            }));
          }}
        />
      ))}
      <MuffeCableLengthBar
        rows={cables.map(toRow)}
        drums={cableDrums}
        onSave={async ({ cable, markerA, markerB, labelInstalled, cableDrumId }) => {
          await waitForServer();
          // Writes both ends at once, so both versions rise. If labelInstalled is null or
          // undefined, each end keeps its own label state. The drum is overwritten in any case,
          // unlike in the field above.
          replace(cable.id, (current) => ({
            ...withMarkers(
              current,
              [markerA, markerB],
              current.ends.map((end) => labelInstalled ?? end.physicalLabelInstalled),
            ),
            cableDrumId,
          }));
        }}
      />
      <MuffeCableLengthBar rows={[]} drums={[]} onSave={waitForServer} />
    </section>
  );
}

type Cable = ReturnType<typeof makeCable>;

/**
 * Matches markers and labels to ends by position: [20, 120.5] gives the first end 20 and the
 * second 120.5. An end without an entry gets null and false, and each end's version goes up by 1.
 */
function withMarkers(cable: Cable, markers: readonly (number | null)[], labels: readonly boolean[]): Cable {
  return {
    ...cable,
    ends: cable.ends.map((end, index) => ({
      ...end,
      version: end.version + 1,
      marker: markers[index] ?? null,
      physicalLabelInstalled: labels[index] ?? false,
    })),
  };
}

/**
 * Flattens a cable for the bar. The direction joins the endpoint labels in the order of the ends,
 * such as "A → B", and the line identifier steps in where there is no designation.
 */
function toRow(cable: Cable): CableLengthRow {
  return {
    id: cable.id,
    directionLabel: cable.ends.map(({ endpoint }) => endpoint.label).join(' → '),
    cableName: cable.cableDesignation ?? cable.lineIdentifier,
    rezizCount: cable.rezizCount,
    cableDrumId: cable.cableDrumId ?? null,
    ends: cable.ends.map((end) => ({ ...end, endpointLabel: end.endpoint.label })),
  };
}
