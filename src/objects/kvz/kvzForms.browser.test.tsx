import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { KvzCassetteForm } from './KvzCassetteForm.tsx';
import { KvzForm } from './KvzForm.tsx';
import { KvzLengthForm } from './KvzLengthForm.tsx';
import { kvzFixture } from './kvzFixture.ts';

const save = page.getByRole('button', { name: 'Speichern' });
const newer = { ...kvzFixture, plannedCassettes: 12, cassetteVersion: 6, version: 4, address: 'Neuweg 1' };

it('sends typed counts with the version that they are based on, and shows the current record after the save', async () => {
  const { sent, show } = renderWithServer(<KvzCassetteForm kvz={kvzFixture} />, () => ({}));
  await page.getByLabelText('Montierte Kassetten').fill('3');
  show(<KvzCassetteForm kvz={newer} />);
  await save.click();
  await expect
    .poll(() => sent.map(({ body }) => body))
    .toEqual([{ plannedCassettes: 8, installedCassettes: 3, version: 5 }]);
  await expect.element(page.getByLabelText('Geplante Kassetten')).toHaveValue('12');
});

it.each([
  [
    'a latitude without a longitude',
    <KvzForm key="place" projectId="p" kvz={kvzFixture} />,
    ['Breitengrad (optional)', '52,5'],
    'Breitengrad und Längengrad nur zusammen angeben.',
    ['Breitengrad (optional)', 'Längengrad (optional)'],
  ],
  [
    'more installed than planned cassettes',
    <KvzCassetteForm key="cassettes" kvz={kvzFixture} />,
    ['Montierte Kassetten', '9'],
    'Es sind mehr Kassetten montiert als geplant.',
    ['Geplante Kassetten', 'Montierte Kassetten'],
  ],
] as const)(
  'explains why it refuses %s, and marks both fields',
  async (_, form, [label, typed], text, marked) => {
    const { sent } = renderWithServer(form, () => ({}));
    await page.getByLabelText(label).fill(typed);
    await save.click();
    await expect.element(page.getByRole('alert')).toHaveTextContent(text);
    const inputs = page.getByRole('textbox').elements() as HTMLInputElement[];
    const invalid = inputs.filter(({ ariaInvalid }) => ariaInvalid === 'true');
    expect(invalid.map(({ labels }) => labels?.[0]?.textContent)).toEqual(marked);
    expect(sent).toEqual([]);
  },
);

it('doesn’t save a malformed length as a missing one', async () => {
  const kvz = { ...kvzFixture, cableLength: 120.5 };
  const form = <KvzLengthForm kvz={kvz} onSaved={() => undefined} onCancel={() => undefined} />;
  const { sent } = renderWithServer(form, () => ({}));
  const length = page.getByLabelText('Kabellänge (m)');
  await expect.element(length).toHaveValue('120,5');
  await length.fill('12o,5');
  await expect.element(save).toBeDisabled();
  await length.fill('');
  await save.click();
  await expect.poll(() => sent.map(({ body }) => body)).toEqual([{ cableLength: null, version: 7 }]);
});

it('saves a cabinet twice in a row, each time with the version that the user has seen', async () => {
  const onSaved = vi.fn();
  const { sent, show } = renderWithServer(
    <KvzForm projectId="p" kvz={kvzFixture} onSaved={onSaved} />,
    () => ({
      id: kvzFixture.id,
    }),
  );
  await page.getByLabelText('KVz-Nummer').fill(' 12A08 ');
  await save.click();
  await expect.poll(() => onSaved.mock.calls).toEqual([[kvzFixture.id]]);
  show(<KvzForm projectId="p" kvz={newer} />);
  await page.getByLabelText('KVz-Nummer').fill('12A09');
  await save.click();
  const place = { latitude: null, longitude: null };
  await expect
    .poll(() => sent.map(({ body }) => body))
    .toEqual([
      { ...place, number: '12A08', address: 'Lindenallee 14', version: 3 },
      { ...place, number: '12A09', address: 'Neuweg 1', version: 4 },
    ]);
});
