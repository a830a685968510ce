import { useState } from 'react';
import type { Version } from '../core/contracts/fields.ts';

/**
 * The fields of a form together with the version they were read at. They follow the record until somebody changes one;
 * from then on fields and version stay as they are, whatever is read meanwhile, until the form starts over: after its
 * own save, or to take the current values.
 */
export function useRecordFields<Fields extends object>(currentFields: Fields, currentVersion: Version) {
  const current = { fields: currentFields, version: currentVersion };
  const [edited, setEdited] = useState<typeof current>();
  return {
    ...(edited ?? current),
    isEdited: edited !== undefined,
    change: (change: Partial<Fields>) =>
      setEdited(({ fields, version } = current) => ({ fields: { ...fields, ...change }, version })),
    startOver: () => setEdited(undefined),
  };
}
