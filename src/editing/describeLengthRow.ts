import { nameObject } from '../core/display/nameObject.ts';
import type { CableLengthEnd, CableLengthRow } from './cableLengthEntry.ts';

interface Endpoint {
  readonly label?: string | null;
  readonly address?: string | null;
}

interface Cable<End extends CableLengthEnd> extends Omit<CableLengthRow<End>, 'directionLabel'> {
  /** What lies at either end. */
  readonly endpoints: Readonly<Record<'A' | 'B', Endpoint | null | undefined>>;
}

/** A closure's cable for the length bar, called by what it connects where both have a name. */
export function describeLengthRow<End extends CableLengthEnd>(cable: Cable<End>): CableLengthRow<End> {
  const { endpoints, ...row } = cable;
  const [labelA, labelB] = [endpoints.A, endpoints.B].map((endpoint) =>
    nameObject({ ...endpoint, kind: '' }),
  );
  return {
    ...row,
    directionLabel: labelA && labelB ? `${labelA} → ${labelB}` : row.cableName,
    ends: row.ends.map((end) => ({ ...end, endpointLabel: end.side === 'A' ? labelA : labelB })),
  };
}
