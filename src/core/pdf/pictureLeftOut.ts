/** The worker's message that an image is missing from the page being drawn, since it is too large or corrupt. */
export const PICTURE_LEFT_OUT = 'PICTURE_LEFT_OUT';
