import type { MapModel } from '../../core/contracts/mapModel.ts';
import { mergeById } from '../../offline/packages/mergePackages.ts';
import { countPlaces } from './mapModelFromPackage.ts';

/**
 * The fetched map with the device's own word on the objects it holds, as its other screens have it. Where a place was
 * changed after those had come, the fetched one is of a higher version and stays.
 */
export function layOverFetched(fetched: MapModel, device: MapModel): MapModel {
  const versions = new Map(fetched.objects.map(({ id, version }) => [id, version]));
  const current = device.objects.filter(({ id, version }) => version >= (versions.get(id) ?? 0));
  const objects = mergeById(fetched.objects, current);
  return { ...fetched, counts: countPlaces(objects), objects };
}
