import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { apiPath } from '../core/api/apiPath.ts';
import { serverWrite } from '../core/api/serverWrite.ts';
import type { ChecklistItemInput } from '../core/contracts/kvz.ts';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { renderWithServer } from '../core/ui/renderWithServer.tsx';
import { KvzTick } from './kvz/KvzTick.tsx';
import { kvzFixture } from './kvz/kvzFixture.ts';
import { useKvzTicks } from './kvz/useKvzTicks.ts';
import { ToggleSaveCheckbox } from './ToggleSaveCheckbox.tsx';

interface Props {
  readonly version: number;
}

function CabinetTick({ version }: Props) {
  const ticks = useKvzTicks({ ...kvzFixture, labelVersion: version });
  return <KvzTick ticks={ticks} what="label" label="Kabel" />;
}

function ClosureTick({ version }: Props) {
  return (
    <ToggleSaveCheckbox
      label="Kabel"
      checked={false}
      version={version}
      createWrite={(completed, sentVersion) =>
        serverWrite<ChecklistItemInput>(
          'PATCH',
          apiPath`/projects/p/muffen/m/checklist/CABLE`,
          { completed, version: sentVersion },
          'repeatable',
        )
      }
    />
  );
}

it.each([
  ['a cabinet', CabinetTick],
  ['a closure', ClosureTick],
])(
  'a saved checkbox at %s keeps its state until the record is refetched, and the next change continues from its version',
  async (_, Tick) => {
    const { sent, show } = renderWithServer(<Tick version={3} />, () => ({}));
    const box = page.getByRole('checkbox');
    await box.click();
    await expect.poll(() => sent).toHaveLength(1);
    await expect.element(box).toBeEnabled();
    await expect.element(box).toBeChecked();
    await expect.element(box).toHaveFocus();
    await box.click();
    await expect.poll(() => sent.map(({ body }) => Object(body).version)).toEqual([3, 4]);
    await expect.element(box).toBeEnabled();
    await box.click();
    await expect.element(box).toBeEnabled();
    await expect.element(box).toBeChecked();
    // A colleague has unchecked the item in the meantime.
    show(<Tick version={7} />);
    await expect.element(box).not.toBeChecked();
  },
);

const refusal = () => Response.json({ code: 'STALE_WRITE' }, { status: 409 });
const alert = page.getByRole('alert');
const saved = page.getByText('Gespeichert');

const item = {
  ...{ id: 'gas', completed: false, completedAt: null, updatedAt: '', version: 1, updatedBy: null },
  item: { id: 'gas', code: 'GAS_STOPS', translationKey: '' },
} as const;

function CabinetTicks({ isLabelled = false }) {
  const ticks = useKvzTicks({ ...kvzFixture, cableLabelInstalled: isLabelled, checklist: [item] });
  return (
    <>
      <KvzTick ticks={ticks} what="label" label="Kabel" />
      <KvzTick ticks={ticks} what={item} label="Gasstopps" />
      <ErrorAlert error={ticks.error} />
      {ticks.isSaved && <p>Gespeichert</p>}
    </>
  );
}

/** Clicks a checkbox, and waits until its change has been saved or refused. */
async function change(label: string) {
  const box = page.getByLabelText(label);
  await box.click();
  await expect.element(box).not.toHaveAttribute('aria-disabled');
}

it('shows that a change at a cabinet was refused until each refused item has been checked again', async () => {
  const answers = [refusal(), refusal(), {}, {}];
  renderWithServer(<CabinetTicks />, (to) => (to.startsWith('GET') ? {} : answers.shift()));
  await change('Kabel');
  await change('Gasstopps');
  await expect.element(alert).toBeVisible();
  await change('Gasstopps');
  await expect.element(alert).toBeVisible();
  await expect.element(saved).not.toBeInTheDocument();
  await change('Kabel');
  await expect.element(saved).toBeVisible();
  await expect.element(alert).not.toBeInTheDocument();
});

it('forgets a refused item at a cabinet with the next change if a colleague has checked it', async () => {
  const answers = [refusal(), {}];
  const { show } = renderWithServer(<CabinetTicks />, (to) => (to.startsWith('GET') ? {} : answers.shift()));
  await change('Kabel');
  await expect.element(alert).toBeVisible();
  show(<CabinetTicks isLabelled />);
  await change('Gasstopps');
  await expect.element(saved).toBeVisible();
  await expect.element(alert).not.toBeInTheDocument();
});
