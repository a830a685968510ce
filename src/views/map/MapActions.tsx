import { useMutation } from '@tanstack/react-query';
import { LoaderCircle, LocateFixed, Map as MapIcon } from 'lucide-react';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type GeocodeInput, GeocodeResult, type MapModel } from '../../core/contracts/mapModel.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { exportProjectMap } from './exportProjectMap.ts';
import { nameMapObject } from './nameMapObject.ts';

interface Props {
  readonly map: MapModel;
  /** Text that says how much of the project the map shows. Undefined if it shows everything. */
  readonly part: string | undefined;
  readonly canGeocode: boolean;
}

/** Actions for the whole map: exports it to a navigation app, and looks up missing coordinates by address. */
export function MapActions({ map, part, canGeocode }: Props) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  const [found, setFound] = useState<GeocodeResult>();
  const geocoding = useServerWrite('coordinates');
  const exporting = useMutation({ mutationFn: () => exportProjectMap(map, localOnly, part) });

  function geocode() {
    const path = apiPath`/projects/${map.project.id}/map/geocode`;
    const input = { overwriteExisting: false };
    // Repeatable, since a second request only looks up the objects that still have no coordinates.
    geocoding.mutate(
      serverWrite<GeocodeInput>('POST', path, input, 'repeatable', { timeoutMs: LONG_REQUEST_TIMEOUT_MS }),
      {
        onSuccess: (answer) => setFound(readAnswer(GeocodeResult, answer)),
      },
    );
  }

  return (
    <>
      <div className="actions map-actions">
        <RunButton
          isRunning={exporting.isPending}
          disabled={map.counts.geocodedObjects === 0}
          onClick={() => exporting.mutate()}
        >
          <MapIcon size={20} aria-hidden />
          {t(localOnly ? 'projectMap.openKmlOffline' : 'projectMap.openKmz')}
        </RunButton>
        {canGeocode && (
          <RunButton isRunning={geocoding.isPending} onClick={geocode}>
            {geocoding.isPending ? (
              <LoaderCircle size={20} className="spinning" aria-hidden />
            ) : (
              <LocateFixed size={20} aria-hidden />
            )}
            {t(geocoding.isPending ? 'projectMap.geocoding' : 'projectMap.geocodeButton')}
          </RunButton>
        )}
      </div>
      {exporting.data === 'downloaded' && (
        <p role="status" className="done-note">
          {t('projectMap.kmzDownloadedHint')}
        </p>
      )}
      {exporting.error && <ErrorState error={exporting.error} />}
      {geocoding.error && <ErrorState error={geocoding.error} />}
      {found && <GeocodeOutcome found={found} />}
    </>
  );
}

function GeocodeOutcome({ found: { updated, failed, skipped } }: { readonly found: GeocodeResult }) {
  const { t } = useTexts();
  return (
    <>
      <p role="status">{t('projectMap.geocodeSummary', { updated, failed: failed.length, skipped })}</p>
      {failed.length > 0 && (
        <CollapsibleSection title={`${t('projectMap.geocodeFailedTitle')} (${failed.length})`}>
          <ul className="geocode-failures">
            {failed.map((item) => {
              const address = cleanLabel(item.address, '');
              return (
                <li key={item.id}>
                  <b>{nameMapObject(item)}</b>
                  {address && ` · ${address}`} ({item.reason})
                </li>
              );
            })}
          </ul>
        </CollapsibleSection>
      )}
    </>
  );
}
