import { expect, test } from 'vitest';
import { nameSpliceTarget } from './nameSpliceTarget.ts';

const splice = {
  id: 'aaaaaaaa-0000-4000-8000-000000000001',
  progress: { completed: false, version: 1 },
};
const toKvz = { id: 'aaaaaaaa-0000-4000-8000-000000000002', label: 'VK 1 Lindenallee', kvzId: 'k', ends: [] };

test.each([
  [{ targetCable: 'VK 1 Lindenallee', targetCableId: toKvz.id, targetTube: 3 }, 'VK 1 Lindenallee · Bd 3'],
  [{ targetCable: 'HK 2', targetTube: 3 }, 'HK 2 · Bd 3'],
  // A target cable without a name isn't taken for an EVS.
  [{ targetCable: null, targetTube: 3, evs: null }, 'Physisches Kabel · Bd 3'],
  [{ targetCable: null, targetTube: null, evs: 2 }, 'EVS 2'],
])('the target of the splice %j is called "%s"', (ends, name) => {
  expect(nameSpliceTarget({ ...splice, ...ends }, [toKvz])).toBe(name);
});
