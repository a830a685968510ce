import { useState } from 'react';
import type { Version } from '../../core/contracts/fields.ts';
import type { ServerWriting } from './useServerWrite.ts';

/**
 * What was chosen and sent at once. It shows until the record has been read anew, which then has another version; on a bad
 * line that can be a while after the save.
 */
export function useOptimisticChoice<Choice>(
  { isPending, isSuccess }: Pick<ServerWriting, 'isPending' | 'isSuccess'>,
  /** Of the record as it was last read. */
  version: Version,
) {
  const [sent, setSent] = useState<{ readonly choice: Choice; readonly version: Version }>();
  const stored = isSuccess && sent && version <= sent.version ? sent : undefined;
  /** The one to send the next choice with. */
  const nextVersion = stored ? stored.version + 1 : version;
  return {
    choice: isPending ? sent?.choice : stored?.choice,
    version: nextVersion,
    remember: (choice: Choice) => setSent({ choice, version: nextVersion }),
  };
}
