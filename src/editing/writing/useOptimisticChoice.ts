import { useState } from 'react';
import type { Version } from '../../core/contracts/fields.ts';
import type { ServerWriting } from './useServerWrite.ts';

/**
 * A choice that is saved immediately. It is shown until the record has been refetched with a new version, which can
 * take a while after the save on a weak connection.
 */
export function useOptimisticChoice<Choice>(
  { isPending, isSuccess }: Pick<ServerWriting, 'isPending' | 'isSuccess'>,
  /** Version of the record as last fetched. */
  version: Version,
) {
  const [sent, setSent] = useState<{ readonly choice: Choice; readonly version: Version }>();
  const stored = isSuccess && sent && version <= sent.version ? sent : undefined;
  /** The version to send with the next choice. */
  const nextVersion = stored ? stored.version + 1 : version;
  return {
    choice: isPending ? sent?.choice : stored?.choice,
    version: nextVersion,
    remember: (choice: Choice) => setSent({ choice, version: nextVersion }),
  };
}
