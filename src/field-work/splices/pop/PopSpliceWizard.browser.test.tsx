import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderWithLayer } from '../../../offline/testing/renderWithLayer.tsx';
import { testAssignment, testId, testObject, testOperation } from '../../../offline/testing/workFixtures.ts';
import { EQUIPMENT_IMAGES } from './equipmentImages.ts';
import { PopEquipmentFigure } from './PopEquipmentFigure.tsx';
import { PopSpliceWizard, type PopSpliceWizardProps } from './PopSpliceWizard.tsx';

const offline = {
  objectId: testId('P1'),
  plan: { id: testId('plan'), version: 1, signature: 's'.repeat(64) },
};
const place = { evs: 2, cassette: 3, sourceCable: 'HK 1', offline } as const;
const assignments = [
  testAssignment('three', { ...place, position: 'A', sourceTube: 3 }),
  testAssignment('four', { ...place, position: 'B', sourceTube: 4 }),
];
const atPop: PopSpliceWizardProps = {
  projectId: 'p',
  task: testObject('P1', { kind: 'Pop', assignments }),
  snapshot: { fieldPlan: { reserves: [], freePositions: [{ evs: 2, cassette: 1, side: 'B' }] } },
  cables: [],
  operations: [],
  busy: false,
  onExecute: async () => true,
  renderEvidence: ({ sourceTube }) => `Fotos ${sourceTube}`,
};
const completion = testOperation(1, {
  operationType: 'SPLICE_COMPLETE',
  objectType: 'SpliceAssignment',
  objectId: testId('three'),
  payload: { completed: true },
});

const button = (name: string | RegExp) => page.getByRole('button', { name });
const heading = (name: string) => page.getByRole('heading', { name, exact: true });
const complete = button('Ausführung lokal erfassen');

test('leads a crew from the EVS to a splice, records the splice, and continues with the next one', async () => {
  const onExecute = vi.fn<PopSpliceWizardProps['onExecute']>();
  onExecute.mockRejectedValueOnce(new Error('full')).mockResolvedValueOnce(false).mockResolvedValue(true);
  const { show } = renderWithLayer(<PopSpliceWizard {...atPop} onExecute={onExecute} />);
  await button('EVS 2 · 0 von 2 HK-Bd bestätigt · Ausstehend').click();
  await expect.element(heading('EVS 2')).toHaveFocus();
  await expect.element(page.getByText('Frei (bestätigt)')).toBeVisible();
  await button(/^HK 1 · HK-Bd 3/).click();
  await expect.element(heading('HK-Bd 3')).toHaveFocus();
  await expect.element(page.getByText('Fotos 3')).toBeVisible();

  await complete.click();
  const question = page.getByRole('dialog', { name: 'Diese HK-Bd als gespleißt bestätigen?' });
  await expect.element(question).toHaveTextContent('HK 1 · HK-Bd 3 → EVS 2 / 3 / A');
  for (const tries of [1, 2]) {
    await question.getByRole('button', { name: 'Ausführung lokal erfassen' }).click();
    await expect.element(page.getByRole('alert')).toHaveTextContent('Auswahl bleibt erhalten');
    expect(onExecute).toHaveBeenCalledTimes(tries);
  }
  await question.getByRole('button', { name: 'Ausführung lokal erfassen' }).click();
  await expect.element(question).not.toBeInTheDocument();
  expect(onExecute).toHaveBeenLastCalledWith('SPLICE_COMPLETE', assignments[0]);

  show(<PopSpliceWizard {...atPop} operations={[completion]} />);
  await expect.element(page.getByRole('status')).toHaveTextContent('Wartet auf Synchronisation');
  await expect.element(page.getByRole('status')).toHaveFocus();
  await expect.element(complete).toBeDisabled();
  show(<PopSpliceWizard {...atPop} operations={[{ ...completion, syncStatus: 'SYNCED' }]} />);
  await expect.element(page.getByRole('status')).toHaveTextContent('Bestätigt');
  await button('Zurück zum EVS').click();
  await button(/^HK 1 · HK-Bd 4/).click();
  await expect.element(complete).toBeEnabled();
});

test('disables all buttons while a step is being stored, for mouse and keyboard', async () => {
  let store = (_isStored: boolean) => {};
  const onExecute = vi.fn(
    () =>
      new Promise<boolean>((resolve) => {
        store = resolve;
      }),
  );
  renderWithLayer(<PopSpliceWizard {...atPop} onExecute={onExecute} />);
  await button(/^EVS 2/).click();
  await button(/^HK 1 · HK-Bd 3/).click();
  const start = button('Arbeit beginnen');
  await start.click();
  await userEvent.keyboard('{Enter}');
  for (const held of [start, complete, button('Zurück zum EVS')]) await expect.element(held).toBeDisabled();
  store(true);
  await expect.element(complete).toBeEnabled();
  expect(onExecute).toHaveBeenCalledTimes(1);
});

test('lets the crew undo a start in the queue, but not once the server has it', async () => {
  const wire = { operationType: 'SPLICE_START', payload: {} } as const;
  const start = testOperation(2, { ...completion.wire, ...wire });
  const { show } = renderWithLayer(<PopSpliceWizard {...atPop} operations={[start]} />);
  await button(/^EVS 2/).click();
  await button(/^HK 1 · HK-Bd 3/).click();
  const wayBack = page.getByRole('link', { name: 'Falsch markiert?' });
  await expect.element(wayBack).toHaveAttribute('href', expect.stringContaining(start.wire.operationId));
  show(<PopSpliceWizard {...atPop} operations={[{ ...start, syncStatus: 'SYNCED' }]} />);
  await expect.element(page.getByText('lässt sich nicht zurücknehmen')).toBeVisible();
  await expect.element(wayBack).not.toBeInTheDocument();
});

test('says why a splice can’t be recorded if a new plan arrives while the crew is being asked about it', async () => {
  const { show } = renderWithLayer(<PopSpliceWizard {...atPop} />);
  await button(/^EVS 2/).click();
  await button(/^HK 1 · HK-Bd 3/).click();
  await complete.click();
  const question = page.getByRole('dialog');
  const renewed = assignments.map((assignment) => ({ ...assignment, id: testId(`new ${assignment.id}`) }));
  show(<PopSpliceWizard {...atPop} task={{ ...atPop.task, assignments: renewed }} />);
  await expect.element(question.getByRole('alert')).toHaveTextContent('Freigegebener Plan');
  await expect.element(question.getByRole('button', { name: 'Ausführung lokal erfassen' })).toBeDisabled();
  await question.getByRole('button', { name: 'Abbrechen' }).click();
  await expect.element(heading('EVS 2')).toBeVisible();
});

test('opens another POP at its overview', async () => {
  const { show } = renderWithLayer(<PopSpliceWizard {...atPop} />);
  await button(/^EVS 2/).click();
  await expect.element(heading('EVS 2')).toBeVisible();
  const task = testObject('P2', { kind: 'Pop', assignments });
  show(<PopSpliceWizard {...atPop} task={task} />);
  await expect.element(heading('P2')).toBeVisible();
});

test('keeps the equipment drawings below 60 kB in total, and shows the name of a missing one', async () => {
  const sizes = await Promise.all(
    Object.values(EQUIPMENT_IMAGES).map(async (source) => (await (await fetch(source)).blob()).size),
  );
  expect(Math.min(...sizes)).toBeGreaterThan(0);
  expect(sizes.reduce((sum, size) => sum + size)).toBeLessThan(60_000);

  const { show } = renderWithLayer(<PopEquipmentFigure kind="odf" source="/none.svg" />);
  const picture = page.getByRole('img', { name: 'ODF mit EVS-Modulen' });
  await expect.element(picture).toHaveTextContent('Gerätefoto noch nicht bereitgestellt');
  show(<PopEquipmentFigure kind="odf" />);
  await expect.element(picture).toHaveAttribute('src', EQUIPMENT_IMAGES.odf);
});
