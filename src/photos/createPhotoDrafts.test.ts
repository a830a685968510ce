import { expect, test, vi } from 'vitest';
import { createPhotoDrafts, type Draft } from './createPhotoDrafts.ts';

const picture = (key: string): Draft => ({ key, selection: { file: new File([], key), source: 'CAMERA' } });

test('opens all photos taken during a save, one after another', async () => {
  const askBefore = vi.fn();
  const drafts = createPhotoDrafts(askBefore);
  const key = () => drafts.get()?.key;
  drafts.replace(picture('first'));
  await drafts.save(async () => {
    drafts.replace(picture('second'));
    drafts.replace(undefined);
    drafts.replace(picture('third'));
    expect(key()).toBe('first');
  });
  expect(key()).toBe('second');
  await drafts.save(async () => {});
  expect(key()).toBe('third');
  drafts.end();
  expect([key(), askBefore.mock.calls]).toEqual([undefined, []]);
});

test('opens no waiting photo if the vault was locked during the save', async () => {
  const drafts = createPhotoDrafts((step) => step());
  drafts.replace(picture('first'));
  await drafts.save(async () => {
    drafts.replace(picture('second'));
    drafts.drop();
  });
  expect(drafts.get()).toBeUndefined();
});
