import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { API_CREDENTIALS, API_ORIGIN, buildApiUrl } from '../../core/api/serverClient.ts';
import type { MapModel } from '../../core/contracts/mapModel.ts';
import { isNativeShell } from '../../core/platform/isAndroidShell.ts';
import { shareOrDownload } from '../../core/platform/shareOrDownload.ts';
import { buildKml, safeFileName } from './buildKml.ts';

const KML_TYPE = 'application/vnd.google-earth.kml+xml;charset=utf-8';

/** Hands the map to a navigation application: the server's file, or without the server one written here. */
export async function exportProjectMap(map: MapModel, localOnly: boolean): Promise<'shared' | 'downloaded'> {
  const { id, name } = map.project;
  const file = localOnly ? writeKml(map) : await fetchKmz(id);
  return shareOrDownload(file, `Duderedi_${safeFileName(name)}.${localOnly ? 'kml' : 'kmz'}`, name);
}

function writeKml(map: MapModel): Blob {
  if (map.counts.geocodedObjects === 0) throw new ApiError(409, 'MAP_NO_COORDINATES');
  // An installed shell's own address leads nowhere outside it.
  const origin = isNativeShell() ? API_ORIGIN : location.origin;
  return new Blob([buildKml(map, `${origin}/map-pin.png`)], { type: KML_TYPE });
}

async function fetchKmz(projectId: string): Promise<Blob> {
  const url = buildApiUrl(apiPath`/projects/${projectId}/export/kmz`);
  const response = await fetch(url, { credentials: API_CREDENTIALS });
  if (response.ok) return response.blob();
  const body: unknown = await response.json().catch(() => undefined);
  const code = typeof body === 'object' && body !== null && 'code' in body ? body.code : undefined;
  throw new ApiError(response.status, typeof code === 'string' ? code : 'SERVER_ERROR');
}
