import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { showWithServer } from '../../core/ui/showWithServer.tsx';
import { makeCable } from '../editingFixtures.ts';
import { type MentionedCable, useCableNames } from './useCableNames.ts';

function Names({ cables }: { readonly cables: readonly MentionedCable[] }) {
  const nameCable = useCableNames('p', cables);
  return <output>{cables.map(nameCable).join(', ')}</output>;
}

it('asks for the project’s cables only where those that are mentioned are called alike', async () => {
  const [endA, endB] = [{ label: 'M1' }, { label: '12A07' }];
  const twins = ['7f39', 'a1c2'].map((start) => {
    const id = `${start}0000-0000-4000-8000-000000000000`;
    return { ...makeCable({ id, cableDesignation: null, lineIdentifier: id }), endA, endB };
  });
  const asked: string[] = [];
  const named = [makeCable({ cableDesignation: 'VK 1' })];
  const { show } = showWithServer(<Names cables={named} />, (to) => {
    asked.push(to);
    return { items: twins, total: 2, page: 1, pageSize: 25 };
  });
  await expect.element(page.getByRole('status')).toHaveTextContent('VK 1');
  expect(asked).toEqual([]);
  show(<Names cables={twins} />);
  await expect.element(page.getByRole('status')).toHaveTextContent(/Kabel 7f39 .*, Kabel a1c2 /);
});
