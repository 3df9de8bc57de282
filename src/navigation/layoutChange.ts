/**
 * While the window goes over from one layout to another, its pages close in the old one and open again in the new
 * one, all before the next picture. They may keep what they have for that.
 */
export const layoutChange = { isRunning: false };
