import { expect, test } from 'vitest';
import type { DraftStore } from '../editing/forms/DraftStoreContext.ts';
import type { Draft } from './createPhotoDrafts.ts';
import { openPhotoDrafts } from './usePhotoDrafts.ts';

const picture = (key: string): Draft => ({ key, selection: { file: new File([], key), source: 'CAMERA' } });

test('a discarded photo doesn’t come back when its position arrives', () => {
  const { drafts, discard, listKept } = openPage();
  drafts.replace(picture('first'));
  expect(listKept()).toHaveLength(2);
  discard();
  drafts.change('first', { position: null });
  expect(listKept()).toEqual([]);
});

test('a discarded photo doesn’t come back when the one taken before it has been saved', async () => {
  const { drafts, discard, listKept } = openPage();
  drafts.replace(picture('first'));
  await drafts.save('first', async () => {
    drafts.replace(picture('second'));
    discard();
  });
  expect(listKept()).toEqual([]);
});

function openPage() {
  const { store, dirty, shown }: DraftStore = { store: new Map(), dirty: new Map(), shown: new Map() };
  return {
    drafts: openPhotoDrafts({ store, dirty, shown }, 'kvz1', (step) => step()),
    /** As `DraftStoreProvider` does when the user leaves the page and discards its input. */
    discard() {
      store.clear();
      dirty.clear();
    },
    listKept: () => [...store, ...dirty],
  };
}
