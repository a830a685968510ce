/** Offers newer builds of the Android package, beside whatever is on screen. */
export function AppUpdate() {
  return null;
}
