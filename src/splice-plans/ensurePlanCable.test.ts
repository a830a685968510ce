import { expect, it, vi } from 'vitest';
import { sendWrite } from '../core/api/serverWrite.ts';
import { ensurePlanCable } from './ensurePlanCable.ts';

const connectionId = 'bbbbbbbb-0000-4000-8000-000000000001';

it.each([
  ['Muffe', 'INCOMING', 'INCOMING', undefined],
  ['Muffe', 'INCOMING', 'OUTGOING', { version: 3, role: 'OUTGOING' }],
  ['Muffe', undefined, 'INCOMING', { version: 3, role: 'INCOMING' }],
  ['Pop', 'OUTGOING', 'INCOMING', undefined],
  ['Pop', undefined, 'INCOMING', { version: 3 }],
] as const)(
  'at a %s, if the cable’s role is %s and should be %s, sends %o',
  async (planKind, present, role, body) => {
    const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ version: 4 }));
    const roles = present ? [{ connectionId, role: present }] : [];
    const plan = { projectId: 'project', planKind, planId: 'plan', version: 3 };
    const version = await ensurePlanCable({ ...plan, context: { roles }, connectionId, role }, sendWrite);
    const sent = fetch.mock.calls.map(([, options]) => JSON.parse(String(options?.body)));
    fetch.mockRestore();
    expect(sent).toEqual(body ? [body] : []);
    expect(version).toBe(body ? 4 : 3);
  },
);
