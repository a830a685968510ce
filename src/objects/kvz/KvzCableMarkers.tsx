import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import type { CableConnectionWithDrum, CableEnd } from '../../core/contracts/cables.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { CableMeterField } from '../../editing/CableMeterField.tsx';
import { cableDrumsQuery } from '../../editing/cableDrumsQuery.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type KvzCablesProps, useKvzCables } from './useKvzCables.ts';

interface Props extends KvzCablesProps {
  /** Shown when the cabinet has no cable. */
  readonly children: ReactNode;
}

/** The markers, labels and drums of a cabinet's cables, to be recorded on site. */
export function KvzCableMarkers({ children, ...place }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const { data, error } = useKvzCables(place, page);
  const { data: drums } = useQuery(cableDrumsQuery());
  const write = useRezizMutation();

  function saveEnd(
    cable: CableConnectionWithDrum,
    { side, version }: CableEnd,
    marker: number | null,
    physicalLabelInstalled: boolean,
    cableDrumId?: string | null,
  ) {
    return write.mutateAsync({
      path: apiPath`/projects/${place.projectId}/cables/${cable.id}/ends/${side}`,
      method: 'PATCH',
      // A drum that doesn't change is left out.
      body: { version, marker, physicalLabelInstalled, cableDrumId },
    });
  }

  return (
    <>
      <ErrorAlert error={error} />
      {data?.total === 0 && children}
      {data?.items.map((cable) => (
        <CableMeterField
          key={cable.id}
          name={cable.cableDesignation || cable.lineIdentifier || t('reziz.physicalCable')}
          ends={cable.ends}
          drums={drums}
          rezizCount={cable.rezizCount}
          currentDrumId={cable.cableDrumId ?? null}
          showMarkers
          onSave={(...values) => saveEnd(cable, ...values)}
        />
      ))}
      {data && <Pagination page={page} total={data.total} onPage={setPage} />}
    </>
  );
}
