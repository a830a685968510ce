import { expect, test, vi } from 'vitest';
import { createPhotoDrafts, type Draft } from './createPhotoDrafts.ts';

const picture = (key: string): Draft => ({ key, selection: { file: new File([], key), source: 'CAMERA' } });

test('opens all photos taken during a save, one after another', async () => {
  const askBefore = vi.fn();
  const drafts = createPhotoDrafts(askBefore);
  const key = () => drafts.get()?.key;
  drafts.replace(picture('first'));
  await drafts.save('first', async () => {
    drafts.replace(picture('second'));
    drafts.replace(undefined);
    drafts.replace(picture('third'));
    expect(key()).toBe('first');
  });
  expect(key()).toBe('second');
  await drafts.save('second', async () => {});
  expect(key()).toBe('third');
  drafts.end();
  expect([key(), askBefore.mock.calls]).toEqual([undefined, []]);
});

test('keeps a photo whose save fails, and opens the one taken meanwhile after it', async () => {
  const drafts = createPhotoDrafts((step) => step());
  drafts.replace(picture('first'));
  const saving = drafts.save('first', async () => {
    drafts.replace(picture('second'));
    throw new Error('OFFLINE_LOCKED');
  });
  await expect(saving).rejects.toThrow('OFFLINE_LOCKED');
  expect(drafts.get()).toMatchObject({ key: 'first', isSaving: false });
  await drafts.save('first', async () => {});
  expect(drafts.get()?.key).toBe('second');
});
