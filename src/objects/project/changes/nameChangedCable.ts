import type { TechnicalChange } from '../../../core/contracts/technicalChanges.ts';
import { nameObject } from '../../../core/display/nameObject.ts';

export function nameChangedCable({ connection }: Pick<TechnicalChange, 'connection'>): string {
  return nameObject({ label: connection.cableDesignation || connection.lineIdentifier });
}
