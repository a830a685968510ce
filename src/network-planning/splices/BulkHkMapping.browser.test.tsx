import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { projectId } from '../../editing/editingFixtures.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { BulkHkMapping } from './BulkHkMapping.tsx';
import { indexTubes } from './indexWorkspace.ts';
import type { MuffeMapping } from './muffeMapping.ts';
import { makePlanningCable, makeSplice, makeTubes, muffeId, tubeId } from './planningFixtures.ts';

const trunk = makePlanningCable(1);
const feeder = makePlanningCable(2, { kvzId: projectId, kvzActiveGroups: [1, 3, 4] });
const cables = [trunk, feeder];
const tubes = indexTubes({ tubes: cables.flatMap((cable) => makeTubes(cable)) });
const hk = (number: number) => page.getByRole('checkbox', { name: `HK-Bd ${number}` });
const press = (name: string) => userEvent.click(page.getByRole('button', { name }));

const ignore = () => {};
const noSplices: ReturnType<typeof makeSplice>[] = [];

interface Props {
  readonly splices: typeof noSplices;
  readonly reserved?: ReadonlySet<string>;
  readonly onChange: (mapping: MuffeMapping) => void;
}

function Planning({ splices, reserved = new Set(), onChange }: Props) {
  const [mapping, setMapping] = useState<MuffeMapping>({});
  return (
    <BulkHkMapping
      {...{ projectId, muffeId, feeder, tubes, reserved, mapping }}
      workspace={{ cables, assignments: splices }}
      trunks={[trunk]}
      onTicked={ignore}
      onChange={(next) => {
        onChange(next);
        setMapping(next);
      }}
    />
  );
}

async function openTrunk(reserved?: Props['reserved']) {
  const changed = vi.fn<Props['onChange']>();
  const planning = (splices: typeof noSplices) => (
    <DraftStoreProvider>
      <Planning {...{ splices, reserved }} onChange={changed} />
    </DraftStoreProvider>
  );
  const show = renderForTest(planning(noSplices));
  await userEvent.selectOptions(page.getByLabelText('Hauptkabel'), page.getByRole('option', { name: /K1/ }));
  return { changed, refresh: (splices: typeof noSplices) => show(planning(splices)) };
}

test('pairs the selected HK-Bd in the order of the cable, and lets the user swap them before confirming', async () => {
  const { changed } = await openTrunk();
  for (const number of [5, 2, 7]) await userEvent.click(hk(number));
  await press('Ausgewählte zuordnen');
  const choice = (number: number) => page.getByLabelText(`HK-Bd ${number} · Bd des KVz`);
  await expect.element(choice(5)).toHaveDisplayValue('Bd 3');
  await userEvent.selectOptions(choice(2), 'Bd 4');
  await expect.element(choice(7)).toHaveDisplayValue('Bd 1');
  await press('Zuordnungen übernehmen');
  const pairs = [
    [1, '7'],
    [3, '5'],
    [4, '2'],
  ] as const;
  expect(changed).toHaveBeenLastCalledWith(
    Object.fromEntries(
      pairs.map(([number, group]) => [tubeId(feeder, number), { cable: trunk.id, group, freed: [] }]),
    ),
  );
  // Every Bd has a splice now, so there is nothing left to select.
  await expect.element(hk(5)).not.toBeInTheDocument();
  await press('Bd 3: Serverzuordnung behalten');
  await expect.element(hk(5)).toBeEnabled();
  await expect.element(hk(5)).not.toBeChecked();
});

test('blocks the assignment until the user has deselected an HK-Bd that another user has taken', async () => {
  const { refresh } = await openTrunk();
  await userEvent.click(hk(5));
  await userEvent.click(hk(6));
  await press('Ausgewählte zuordnen');
  refresh([makeSplice([trunk, 5], [makePlanningCable(3), 1])]);
  await expect.element(page.getByRole('alert')).toHaveTextContent('nicht mehr verfügbar');
  await expect.element(page.getByRole('button', { name: 'Zuordnungen übernehmen' })).toBeDisabled();
  await press('HK-Bd auswählen');
  const assign = page.getByRole('button', { name: 'Ausgewählte zuordnen' });
  await expect.element(page.getByText('/ HK-Bd 5 ist inzwischen belegt')).toBeVisible();
  await expect.element(assign).toBeDisabled();
  await userEvent.click(hk(5));
  await expect.element(hk(5)).toBeDisabled();
  await expect.element(assign).toBeEnabled();
  await expect.element(hk(6)).toBeChecked();
});

test('pairs a Bd in reserve only on request, and after the free ones', async () => {
  const { changed } = await openTrunk(new Set([tubeId(feeder, 1)]));
  for (const number of [5, 6]) await userEvent.click(hk(number));
  await press('Ausgewählte zuordnen');
  const choice = (number: number) => page.getByLabelText(`HK-Bd ${number} · Bd des KVz`);
  await expect.element(choice(5)).toHaveTextContent(/^Bd 3Bd 4$/);
  await press('HK-Bd auswählen');

  await userEvent.click(hk(7));
  const warning = page.getByRole('alert');
  await expect.element(warning).toHaveTextContent('Nur 2 aktive Bd sind frei');
  await expect.element(page.getByRole('button', { name: 'Ausgewählte zuordnen' })).toBeDisabled();
  await press('Aus der Reserve zuordnen (1)');
  await expect.element(warning).not.toBeInTheDocument();
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(choice(7)).toHaveDisplayValue('Bd 1 · Reserve');
  await press('Zuordnungen übernehmen');
  expect(changed.mock.lastCall?.[0]).toMatchObject({
    [tubeId(feeder, 3)]: { group: '5', freed: [] },
    [tubeId(feeder, 1)]: { group: '7', freed: [tubeId(feeder, 1)] },
  });
});

test('pairs an HK-Bd in reserve like a free one, and marks its reserve for release', async () => {
  const { changed } = await openTrunk(new Set([tubeId(trunk, 8)]));
  for (const number of [7, 8]) await userEvent.click(hk(number));
  await press('Ausgewählte zuordnen');
  await press('Zuordnungen übernehmen');
  expect(changed.mock.lastCall?.[0]).toMatchObject({
    [tubeId(feeder, 1)]: { group: '7', freed: [] },
    [tubeId(feeder, 3)]: { group: '8', freed: [tubeId(trunk, 8)] },
  });
});

test('refuses to pair more HK-Bd than there are free Bd', async () => {
  await openTrunk();
  for (const number of [1, 2, 3, 4]) await userEvent.click(hk(number));
  await expect.element(page.getByRole('alert')).toHaveTextContent('Nur 3 aktive Bd sind frei');
  await expect.element(page.getByRole('button', { name: 'Ausgewählte zuordnen' })).toBeDisabled();
  await expect.element(page.getByRole('button', { name: /Reserve/ })).not.toBeInTheDocument();
});
