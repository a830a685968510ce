import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import type { CableConnectionWithDrum, CableEnd } from '../../core/contracts/cables.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { CableMeterField } from '../../editing/cables/CableMeterField.tsx';
import { cableDrumsQuery } from '../../editing/cables/cableDrumsQuery.ts';
import { nameEndpoint } from '../../editing/cables/cableEnds.ts';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { writeCableEnd } from '../../editing/cables/writeCableEnd.ts';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { type KvzCablesProps, useKvzCables } from './useKvzCables.ts';

interface Props extends KvzCablesProps {
  /** Shown if the cabinet has no cables. */
  readonly children: ReactNode;
}

/** The markers, labels and drums of a cabinet's cables, which crews record on site. */
export function KvzCableMarkers({ children, ...place }: Props) {
  const [page, setPage] = useState(1);
  const cables = useKvzCables(place, page);
  // The office may lay the first cable while a user is typing into what is shown instead of cables.
  const isWithoutCables = useHeldWhileDirty(cables.data?.total === 0, place.kvzId);
  const atKvz = useCablesAt(place.projectId, { type: 'KVZ', id: place.kvzId });
  const drums = useQuery(cableDrumsQuery());
  const write = useFibreWrite();

  function saveEnd(
    cable: CableConnectionWithDrum,
    end: CableEnd,
    marker: number | null,
    physicalLabelInstalled: boolean,
    cableDrumId?: string | null,
  ) {
    // `cableDrumId` is undefined, and not sent, if the drum doesn't change.
    const body = { version: end.version, marker, physicalLabelInstalled, cableDrumId };
    return write.mutateAsync(writeCableEnd(cable, end, body));
  }

  return (
    <>
      <PagedList query={cables} page={page} onPage={setPage} empty={null}>
        {(rows) =>
          rows.map((cable) => (
            <CableMeterField
              key={cable.id}
              name={nameCable(cable, atKvz)}
              ends={cable.ends.map((end) => ({
                ...end,
                endpointId: end.endpoint.id,
                endpointLabel: nameEndpoint(end.endpoint),
                isNear: end.endpoint.id === place.kvzId,
              }))}
              drums={drums.data}
              rezizCount={cable.rezizCount}
              currentDrumId={cable.cableDrumId ?? null}
              onSave={(...values) => saveEnd(cable, ...values)}
            />
          ))
        }
      </PagedList>
      {isWithoutCables && children}
      {drums.error && <QueryState query={drums} />}
    </>
  );
}
