import type { Reason } from '../useReason.ts';
import { ReasonField } from './ReasonField.tsx';

/** The reason that goes along with every decision on the page. */
export function SharedReasonField({ reason }: { readonly reason: Reason }) {
  return <ReasonField value={reason.text} onChange={({ target }) => reason.type(target.value)} />;
}
