/*
 * Checks what is left of a file name after plainName and then shortFileName with a width of 28.
 */
import { expect, it } from "vitest";
import { plainName } from "../readText.ts";
import { shortFileName } from "./shortFileName.ts";

// In the row of underscores, ".html" takes 5 of 28, the last four letters and "…" another 5; the
// remaining 18 hold "Invoice.pdf" and seven underscores.
it.each([
  ["Invoice.pdf", "Invoice.pdf"],
  [`Invoice.pdf${" ".repeat(120)}.html`, "Invoice.pdf .html"],
  [`Invoice.pdf${"\u3164\u200b\u2800\n".repeat(40)}.html`, "Invoice.pdf .html"],
  [`Invoice.pdf${"_".repeat(99)}.html`, "Invoice.pdf_______…____.html"],
  [`${"報告".repeat(30)}.pdf.exe`, "報告報告報告報告報….pdf.exe"],
  ["Invoice\u202efdp.exe", "Invoicefdp.exe"],
  ["setup.exe․pdf", "setup.exe_pdf"],
  ["第1章。概要.pdf", "第1章。概要.pdf"],
  ["ﬧInvoice.pdfﬧ.exe", "\u200e\u2068ﬧInvoice.pdfﬧ\u2069.exe"],
  [`a${"\u0336".repeat(50)}.exe`, "a\u0336\u0336\u0336.exe"],
  ["README", "README"],
  [".profile", ".profile"],
])("%j is shown as %j", (name, shown) => expect(shortFileName(plainName(name), 28)).toBe(shown));
