import { type Endpoints, type MeteredCableEnd, nameCableEnds, nameEndpoint } from './cableEnds.ts';
import type { CableLengthRow } from './cableLengthEntry.ts';

interface Cable<End extends MeteredCableEnd> extends Omit<CableLengthRow<End>, 'directionLabel'> {
  readonly endpoints: Endpoints;
  /** Id of the closure. */
  readonly objectId: string;
}

/**
 * Returns the row of a closure's cable for the length dialog. Its direction consists of the names of both ends if
 * they are known; otherwise it is the cable's name.
 */
export function describeLengthRow<End extends MeteredCableEnd>(cable: Cable<End>): CableLengthRow<End> {
  const { endpoints, objectId, ...row } = cable;
  const [labelA, labelB] = [nameEndpoint(endpoints.A), nameEndpoint(endpoints.B)];
  return {
    ...row,
    directionLabel: labelA && labelB ? `${labelA} → ${labelB}` : row.cableName,
    ends: nameCableEnds(row.ends, endpoints, objectId),
  };
}
