/** Latitude and longitude to the sixth decimal, some ten centimetres. */
export function formatPosition({ latitude, longitude }: { latitude: number; longitude: number }): string {
  return `${latitude.toFixed(6)}, ${longitude.toFixed(6)}`;
}
