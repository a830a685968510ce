import type { MicroductBundle } from '../../core/contracts/bundles.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { translate } from '../../translations/translate.ts';

/** Names a place that a bundle passes, by its kind if it has no name. */
export function nameLocation({ label, type }: MicroductBundle['locations'][number]): string {
  return cleanLabel(label, translate(`reziz.object.${type}`));
}
