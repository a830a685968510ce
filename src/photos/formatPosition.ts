/** Formats a position with six decimals, which is accurate to about ten centimetres. */
export function formatPosition({ latitude, longitude }: { latitude: number; longitude: number }): string {
  return `${latitude.toFixed(6)}, ${longitude.toFixed(6)}`;
}
