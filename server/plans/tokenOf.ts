import { createHash } from 'node:crypto';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';

/** Hash of a request and its preview. Confirmations include it, so that a stale preview can't be confirmed. */
export function tokenOf(asked: unknown, preview: object): string {
  return createHash('sha256')
    .update(canonicalJson([asked, preview]))
    .digest('hex');
}
