/**
 * Where these elements are in the next picture, each with its place in the window. Whoever looks between two pictures may see
 * what the page still corrects before it is painted.
 */
export function inPicture(elements: () => Iterable<Element>): Promise<Map<Element, DOMRectReadOnly>> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => {
      const observer = new IntersectionObserver((entries) => {
        observer.disconnect();
        resolve(new Map(entries.map(({ target, boundingClientRect }) => [target, boundingClientRect])));
      });
      for (const element of elements()) observer.observe(element);
    });
  });
}
