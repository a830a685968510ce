import type { MicroductBundle } from '../../core/contracts/bundles.ts';
import { formatReading } from '../../core/display/decimals.ts';

/** The number of ducts and their diameter: "14 × 10 mm". */
export function describeDucts(
  { ductCount, diameter }: Pick<MicroductBundle, 'ductCount' | 'diameter'>,
  locale: string,
): string {
  return `${ductCount} × ${formatReading(diameter, locale)} mm`;
}
