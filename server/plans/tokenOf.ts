import { createHash } from 'node:crypto';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';

/** Stands for what was asked and what came of it: whoever confirms that names it. */
export function tokenOf(asked: unknown, preview: object): string {
  return createHash('sha256')
    .update(canonicalJson([asked, preview]))
    .digest('hex');
}
