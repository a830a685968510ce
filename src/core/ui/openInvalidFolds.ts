/** Opens the collapsed sections of a form that contain invalid fields, since the user has to correct these. */
export function openInvalidFolds(form: HTMLFormElement): void {
  const folds = form.querySelectorAll<HTMLDetailsElement>('details:has(:invalid, [aria-invalid="true"])');
  for (const fold of folds) fold.open = true;
}
