import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { apiPath } from '../core/api/apiPath.ts';
import { serverWrite } from '../core/api/serverWrite.ts';
import type { ChecklistItemInput } from '../core/contracts/kvz.ts';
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
