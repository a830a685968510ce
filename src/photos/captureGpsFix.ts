import { filterFreshGpsFix, type GpsFix } from '../core/contracts/photos.ts';
import { measurePosition } from '../core/platform/measurePosition.ts';

/** Measures the device's current position for a photo. */
export async function captureGpsFix(): Promise<GpsFix> {
  if (!navigator.geolocation) throw new Error('PHOTO_GPS_UNAVAILABLE');
  const { coords, timestamp } = await measurePosition(0);
  const fix = filterFreshGpsFix({
    latitude: coords.latitude,
    longitude: coords.longitude,
    accuracy: coords.accuracy,
    measuredAt: new Date(timestamp).toISOString(),
    source: 'GEOLOCATION_API',
  });
  if (!fix) throw new Error('PHOTO_GPS_STALE');
  return fix;
}
