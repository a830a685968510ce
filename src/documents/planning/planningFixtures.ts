export const projectId = 'aaaaaaaa-0000-4000-8000-000000000000';

/** For tests: a record id with this number in it. */
export const idOf = (number: number) => `bbbbbbbb-0000-4000-8000-${String(number).padStart(12, '0')}`;

export function tubeOf(cableDesignation: string, number: number) {
  return { number, rezizCount: 12, connection: { cableDesignation, lineIdentifier: '' } };
}

export const schacht = { number: 'S1', address: 'Uferweg 3' };
