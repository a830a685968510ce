/*
 * Checks how a language chosen offline reaches the server, with a stubbed `fetch` and a vault held
 * in memory. Each case delivers twice, and the number of requests shows whether the choice was
 * still marked as unsent after the first attempt.
 */
import { expect, test, vi } from 'vitest';
import { crewUser } from '../../core/contracts/userFixtures.ts';
import type { VaultValues } from '../../offline/offlineTypes.ts';
import { applyLanguageMode, currentLanguageMode } from '../../translations/languageMode.ts';
import { deliverLanguageMode, keepLanguageMode } from './languagePreference.ts';

const user = { ...crewUser, languageMode: 'ru' };

test.each([
  ['it accepts the language', () => Response.json({ user }), 'sent'],
  ['it refuses the language', () => Response.json({ code: 'FORBIDDEN' }, { status: 403 }), 'sent'],
  ['there is no answer', () => Promise.reject(new TypeError()), 'still waiting'],
  ['it is busy', () => new Response('', { status: 429 }), 'still waiting'],
  ['it fails', () => new Response('', { status: 502 }), 'still waiting'],
  ['a hotspot answers', () => new Response('<p>Welcome!'), 'still waiting'],
])(
  'sends a language that was chosen offline until the server accepts or refuses it: %s',
  async (_, answer, outcome) => {
    const fetch = vi.fn(answer);
    vi.stubGlobal('fetch', fetch);
    const device = openVault();
    await keepLanguageMode(device, 'ru');
    // Stands for the session check, which restores the older language before the delivery.
    applyLanguageMode('de');

    await deliverLanguageMode(device, 'ann');
    // The chosen language is applied whatever the server answers.
    expect(currentLanguageMode()).toBe('ru');
    await deliverLanguageMode(device, 'ann');
    // An accepted or refused language isn't sent again, so one request remains; otherwise the
    // second delivery makes another.
    expect(fetch).toHaveBeenCalledTimes(outcome === 'sent' ? 1 : 2);
  },
);

test('doesn’t send a language that another user has chosen', async () => {
  const fetch = vi.fn();
  vi.stubGlobal('fetch', fetch);
  const device = openVault();
  await keepLanguageMode(device, 'ru');
  await deliverLanguageMode(device, 'ben');
  expect(fetch).not.toHaveBeenCalled();
});

/**
 * Holds a single record whatever kind or ID is given, and belongs to ann, so a delivery for ben
 * must stop early.
 */
function openVault() {
  let stored: VaultValues['preferences'] | undefined;
  return {
    getVaultUserId: () => 'ann',
    // biome-ignore lint/suspicious/noExplicitAny: only preferences are read here
    readVaultRecord: async () => stored as any,
    putRecord: async (_kind: string, _id: string, value: unknown) => {
      stored = value as VaultValues['preferences'];
    },
  };
}
