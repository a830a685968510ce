import type { MuffeCableWork } from '../../../core/contracts/muffe.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { translate } from '../../../translations/translate.ts';

type Target = MuffeCableWork['target'];

/** Names the object that a direction leads to. */
export function nameTarget({ type, label, address }: Omit<Target, 'id'>): string {
  const parts = [cleanLabel(label, ''), cleanLabel(address, '')].filter((part) => part !== '');
  return parts.join(' · ') || translate(`reziz.object.${type}`);
}
