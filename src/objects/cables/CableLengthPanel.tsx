import { useIsMutating, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { CableConnectionWithDrum, CableDrumInput } from '../../core/contracts/cables.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { CableDrumSelect } from '../../editing/cables/CableDrumSelect.tsx';
import { cableDrumsQuery } from '../../editing/cables/cableDrumsQuery.ts';
import { cablePath } from '../../editing/cables/cablePath.ts';
import { cableQuery } from '../../editing/cables/cableQueries.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** The length of a cable, calculated from its markers, and the drum that the cable was taken from. */
export function CableLengthPanel({ cable }: { readonly cable: CableConnectionWithDrum }) {
  const { t } = useTexts();
  const { calculatedLength, rezizCount, cableDrum, cableDrumId = null } = cable;
  const drums = useQuery(cableDrumsQuery());
  const write = useFibreWrite();
  const [chosenId, setChosenId] = useState<string>();
  const isBusy = useIsMutating({ mutationKey: ['fibre'] }) > 0;

  function choose(drumId: string) {
    setChosenId(drumId);
    const path = joinPaths(cablePath(cable), apiPath`/drum`);
    const body = { cableDrumId: drumId || null };
    write.mutate(serverWrite<CableDrumInput>('PATCH', path, body, searchChange(cableQuery(cable))), {
      onSettled: () => setChosenId(undefined),
    });
  }

  return (
    <section className="panel">
      <div className="cable-length">
        <h2>
          {t('reziz.calculatedLength')}:{' '}
          {calculatedLength === null ? t('reziz.unknownLength') : formatMetres(calculatedLength)}
        </h2>
        <CableDrumSelect
          drums={drums.data ?? []}
          rezizCount={rezizCount}
          currentDrumId={cableDrumId}
          currentDrum={cableDrum}
          value={chosenId ?? cableDrumId ?? ''}
          onChange={choose}
          disabled={isBusy}
        />
        <p className="soft">
          {write.isPending ? <SavingNote>{t('reziz.scaleHint')}</SavingNote> : t('reziz.scaleHint')}
        </p>
      </div>
      <ErrorAlert error={write.error} />
      {drums.error && <QueryState query={drums} />}
    </section>
  );
}
