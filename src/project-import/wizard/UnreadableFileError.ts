/** The selected file has been changed or removed since the user selected it. */
export class UnreadableFileError extends Error {
  override readonly name = 'UnreadableFileError';
}
