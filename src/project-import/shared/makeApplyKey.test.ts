import { expect, it, vi } from 'vitest';
import { makeApplyKey } from './makeApplyKey.ts';

it('returns a different idempotency key each time, which starts with the id of the import', () => {
  const key = makeApplyKey('0b5d3c1e-7a2f-4e6b-9c8d-1f2a3b4c5d6e');
  expect(key).toMatch(/^ui-apply-0b5d3c1e-7a2f-4e6b-[0-9a-f]{8}-[0-9a-f]{3}$/);
  expect(makeApplyKey('0b5d3c1e-7a2f-4e6b-9c8d-1f2a3b4c5d6e')).not.toBe(key);
  expect(makeApplyKey('import-1')).toMatch(/^ui-apply-import-1-.{12}$/);
});

it('returns an idempotency key on a page without HTTPS, too', () => {
  vi.stubGlobal('crypto', {});
  expect(makeApplyKey('import-1')).toMatch(/^ui-apply-import-1-[0-9a-z]{1,12}$/);
});
