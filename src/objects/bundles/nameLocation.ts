import type { MicroductBundle } from '../../core/contracts/bundles.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { translate } from '../../translations/translate.ts';

/** A place that a bundle runs past; one without a name of its own goes by its kind. */
export function nameLocation({ label, type }: MicroductBundle['locations'][number]): string {
  return cleanLabel(label, translate(`reziz.object.${type}`));
}
