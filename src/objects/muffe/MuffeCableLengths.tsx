import { useQuery, useQueryClient } from '@tanstack/react-query';
import type { CableConnectionWithDrum, CableEnd } from '../../core/contracts/cables.ts';
import type { Muffe } from '../../core/contracts/muffe.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { cableDrumsQuery } from '../../editing/cables/cableDrumsQuery.ts';
import { cableEndBySide } from '../../editing/cables/cableEnds.ts';
import type { CableLengthRow } from '../../editing/cables/cableLengthEntry.ts';
import { describeLengthRow } from '../../editing/cables/describeLengthRow.ts';
import { MuffeCableLengthBar } from '../../editing/cables/MuffeCableLengthBar.tsx';
import { useCurrentCables } from '../../editing/cables/useCurrentCables.ts';
import { useRemovedRows } from '../../editing/forms/useRemovedRows.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { muffeCablesQuery } from './muffeCablesQuery.ts';
import { saveMuffeCableLength } from './saveMuffeCableLength.ts';

/** The markers, labels and drums of a closure's cables. */
export function MuffeCableLengths({ muffe }: { readonly muffe: Muffe }) {
  const cache = useQueryClient();
  const query = muffeCablesQuery(muffe);
  const answer = useQuery({ ...query, refetchInterval: 30_000 });
  const { cables: listed, total } = answer.data ?? {};
  const page = { data: listed && { items: listed }, isPlaceholderData: false };
  const removed = useCurrentCables(useRemovedRows(muffe.id, page));
  const cables = [...(listed ?? []), ...removed];
  const drums = useQuery(cableDrumsQuery());
  const write = useServerWrite('closure');

  /**
   * Uses the cached cables unless they are stale. Every write refetches them, or marks them as stale if its answer
   * is lost.
   */
  async function readCable(cableId: string) {
    const fetched = { ...query, staleTime: Number.POSITIVE_INFINITY, retry: false } as const;
    const latest = await cache.fetchQuery({ ...fetched, networkMode: 'always' });
    return [...latest.cables, ...removed].find(({ id }) => id === cableId);
  }

  return (
    <>
      <MuffeCableLengthBar
        rows={cables.map((cable) => readLengthRow(muffe.id, cable, cables))}
        total={total}
        drums={drums.data ?? []}
        loading={answer.isPending}
        onSave={(save) => saveMuffeCableLength(save, { readCable, write: write.mutateAsync })}
      />
      {answer.error && <QueryState query={answer} />}
      {drums.error && <QueryState query={drums} />}
    </>
  );
}

function readLengthRow(
  muffeId: string,
  cable: CableConnectionWithDrum,
  cables: readonly CableConnectionWithDrum[],
): CableLengthRow<CableEnd> {
  const { id, rezizCount, cableDrumId = null, ends } = cable;
  const endpointAt = (side: 'A' | 'B') => cableEndBySide(cable, side)?.endpoint;
  return describeLengthRow({
    id,
    cableName: nameCable(cable, cables),
    rezizCount,
    cableDrumId,
    ends,
    endpoints: { A: endpointAt('A'), B: endpointAt('B') },
    objectId: muffeId,
  });
}
